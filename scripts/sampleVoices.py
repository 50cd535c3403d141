"""Speaks the sample posts into server/demo/voices, with the moment at which each word begins.

Needed only after a change of server/demo/voicePosts.json. It takes the espeak-ng library and ffmpeg.
"""

import ctypes
import json
import pathlib
import subprocess

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "server" / "demo"
VOICES = {
    "maya": ("en-gb+f2", 155, 58), "arjun": ("en-us+m3", 165, 45), "leena": ("en-us+f4", 150, 60),
    "tomas": ("en-gb+m7", 150, 40), "priya": ("en-gb+f3", 160, 55), "sam": ("en-us+m1", 170, 48),
    "noor": ("en-gb+f5", 145, 52), "kabir": ("en-gb+m2", 135, 36),
}
WORD, RATE, PITCH, CHARS_UTF8 = 1, 1, 3, 1


class Id(ctypes.Union):
    _fields_ = [("number", ctypes.c_int), ("name", ctypes.c_char_p), ("string", ctypes.c_char * 8)]


class Event(ctypes.Structure):
    _fields_ = [
        ("type", ctypes.c_int), ("unique_identifier", ctypes.c_uint), ("text_position", ctypes.c_int),
        ("length", ctypes.c_int), ("audio_position", ctypes.c_int), ("sample", ctypes.c_int),
        ("user_data", ctypes.c_void_p), ("id", Id),
    ]


Callback = ctypes.CFUNCTYPE(ctypes.c_int, ctypes.POINTER(ctypes.c_short), ctypes.c_int, ctypes.POINTER(Event))
espeak = ctypes.CDLL("libespeak-ng.so.1")
sample_rate = espeak.espeak_Initialize(1, 500, None, 0)
sound = bytearray()
words = []


@Callback
def take(samples, count, events):
    if samples and count:
        sound.extend(ctypes.string_at(samples, count * 2))
    index = 0
    while events[index].type:
        event = events[index]
        if event.type == WORD:
            words.append((event.text_position - 1, event.audio_position / 1000))
        index += 1
    return 0


def speak(text, voice, rate, pitch):
    sound.clear()
    words.clear()
    espeak.espeak_SetVoiceByName(voice.encode())
    espeak.espeak_SetParameter(RATE, rate, 0)
    espeak.espeak_SetParameter(PITCH, pitch, 0)
    data = text.encode()
    espeak.espeak_Synth(data, len(data) + 1, 0, 1, 0, CHARS_UTF8, None, None)
    espeak.espeak_Synchronize()
    return bytes(sound), list(words)


def timed(text, starts, seconds):
    """Each written word with its start and end; a word that the program joined to the one before shares its time."""
    found, position = [], 0
    for word in text.split():
        begin = text.index(word, position)
        position = begin + len(word)
        inside = [at for place, at in starts if begin <= place < position]
        found.append([word, inside[0] if inside else None])
    for index, entry in enumerate(found):
        if entry[1] is None:
            entry[1] = found[index - 1][1] if index else 0
    ends = [start for _, start in found[1:]] + [seconds]
    return [
        {"word": word, "start": round(start, 2), "end": round(max(start, end), 2)}
        for (word, start), end in zip(found, ends)
    ]


espeak.espeak_SetSynthCallback(take)
posts = json.loads((FOLDER / "voicePosts.json").read_text())
timings = {}
for post in posts:
    voice, rate, pitch = VOICES[post["by"]]
    if post.get("lang") == "hi":
        voice = "hi+m2"
    pcm, starts = speak(post["say"], voice, rate, pitch)
    seconds = len(pcm) / 2 / sample_rate
    timings[post["id"]] = {"seconds": round(seconds, 2), "words": timed(post["say"], starts, seconds)}
    subprocess.run(
        ["ffmpeg", "-y", "-loglevel", "error", "-f", "s16le", "-ar", str(sample_rate), "-ac", "1", "-i", "-",
         "-af", "highpass=f=90,loudnorm=I=-18", "-ar", "22050", "-c:a", "aac", "-b:a", "28k",
         "-movflags", "+faststart", str(FOLDER / "voices" / f"{post['id']}.m4a")],
        input=pcm, check=True,
    )
(FOLDER / "voiceTimings.json").write_text(json.dumps(timings, ensure_ascii=False) + "\n")
