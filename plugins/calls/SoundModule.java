package app.kivo;

import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.media.AudioManager;

import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;

/** Tells the app's logic when headphones are pulled out or lost, just before the loudspeaker takes over. */
public class SoundModule extends ReactContextBaseJavaModule {
  private final BroadcastReceiver receiver = new BroadcastReceiver() {
    @Override
    public void onReceive(Context context, Intent intent) {
      getReactApplicationContext().emitDeviceEvent("KivoHeadphonesGone");
    }
  };

  private boolean isListening = false;

  SoundModule(ReactApplicationContext context) {
    super(context);
  }

  @Override
  public String getName() {
    return "KivoSound";
  }

  @ReactMethod
  public synchronized void start() {
    if (isListening) return;
    IntentFilter filter = new IntentFilter(AudioManager.ACTION_AUDIO_BECOMING_NOISY);
    getReactApplicationContext().registerReceiver(receiver, filter);
    isListening = true;
  }

  @Override
  public synchronized void invalidate() {
    if (isListening) getReactApplicationContext().unregisterReceiver(receiver);
    isListening = false;
  }
}
