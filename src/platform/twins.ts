/* eslint-disable @typescript-eslint/consistent-type-imports -- one line for each pair */

/**
 * Holds both halves of every capability to the same exports; a new pair gets its line here. Types only: nothing
 * imports this file and it is in no bundle.
 */
export type Twins = [
  Twin<typeof import('./appState'), typeof import('./appState.web')>,
  Twin<typeof import('./ask'), typeof import('./ask.web')>,
  Twin<typeof import('./back'), typeof import('./back.web')>,
  Twin<typeof import('./callAudio'), typeof import('./callAudio.web')>,
  Twin<typeof import('./cellLayout'), typeof import('./cellLayout.web')>,
  Twin<typeof import('./cipher'), typeof import('./cipher.web')>,
  Twin<typeof import('./clip'), typeof import('./clip.web')>,
  Twin<typeof import('./contacts'), typeof import('./contacts.web')>,
  Twin<typeof import('./download'), typeof import('./download.web')>,
  Twin<typeof import('./errors'), typeof import('./errors.web')>,
  Twin<typeof import('./exitApp'), typeof import('./exitApp.web')>,
  Twin<typeof import('./fadedEnds'), typeof import('./fadedEnds.web')>,
  Twin<typeof import('./files'), typeof import('./files.web')>,
  Twin<typeof import('./focus'), typeof import('./focus.web')>,
  Twin<typeof import('./fonts'), typeof import('./fonts.web')>,
  Twin<typeof import('./gallery'), typeof import('./gallery.web')>,
  Twin<typeof import('./keepsPlace'), typeof import('./keepsPlace.web')>,
  Twin<typeof import('./keyboard'), typeof import('./keyboard.web')>,
  Twin<typeof import('./keyboardProvider'), typeof import('./keyboardProvider.web')>,
  Twin<typeof import('./keyframes'), typeof import('./keyframes.web')>,
  Twin<typeof import('./keys'), typeof import('./keys.web')>,
  Twin<typeof import('./kv'), typeof import('./kv.web')>,
  Twin<typeof import('./links'), typeof import('./links.web')>,
  Twin<typeof import('./marker'), typeof import('./marker.web')>,
  Twin<typeof import('./mediumSans'), typeof import('./mediumSans.web')>,
  Twin<typeof import('./motion'), typeof import('./motion.web')>,
  Twin<typeof import('./nativeModule'), typeof import('./nativeModule.web')>,
  Twin<typeof import('./otherTabs'), typeof import('./otherTabs.web')>,
  Twin<typeof import('./ownTouches'), typeof import('./ownTouches.web')>,
  Twin<typeof import('./page'), typeof import('./page.web')>,
  Twin<typeof import('./picker'), typeof import('./picker.web')>,
  Twin<typeof import('./picture'), typeof import('./picture.web')>,
  Twin<typeof import('./placeInParent'), typeof import('./placeInParent.web')>,
  Twin<typeof import('./player'), typeof import('./player.web')>,
  Twin<typeof import('./pullRefresh'), typeof import('./pullRefresh.web')>,
  Twin<typeof import('./push'), typeof import('./push.web')>,
  Twin<typeof import('./random'), typeof import('./random.web')>,
  Twin<typeof import('./readUpwards'), typeof import('./readUpwards.web')>,
  Twin<typeof import('./recorder'), typeof import('./recorder.web')>,
  Twin<typeof import('./requestBody'), typeof import('./requestBody.web')>,
  Twin<typeof import('./rtc'), typeof import('./rtc.web')>,
  Twin<typeof import('./secure'), typeof import('./secure.web')>,
  Twin<typeof import('./share'), typeof import('./share.web')>,
  Twin<typeof import('./systemBars'), typeof import('./systemBars.web')>,
  Twin<typeof import('./tasks'), typeof import('./tasks.web')>,
  Twin<typeof import('./textEdge'), typeof import('./textEdge.web')>,
  Twin<typeof import('./textField'), typeof import('./textField.web')>,
  Twin<typeof import('./touchStarts'), typeof import('./touchStarts.web')>,
  Twin<typeof import('./updates'), typeof import('./updates.web')>,
  Twin<typeof import('./turn'), typeof import('./turn.web')>,
  Twin<typeof import('./video'), typeof import('./video.web')>,
  Twin<typeof import('./wheel'), typeof import('./wheel.web')>,
  Twin<typeof import('./window'), typeof import('./window.web')>,
];

/** The browser half has what the phone half has, in types that fit, and nothing more. */
type Twin<Phone, Web extends Exports<Phone> & Record<Exclude<keyof Web, keyof Phone>, never>> = [Phone, Web];

/** A constant such as "runs natively" may differ in its value. */
type Exports<Phone> = { [Name in keyof Phone]: Phone[Name] extends boolean ? boolean : Phone[Name] };
