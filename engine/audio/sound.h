#pragma once
// Content describes sounds and music by voices. A voice says how one noise or tone begins, changes and dies away.
//
//     { "type": "Sound", "room": 0.2, "voices": [
//         { "wave": "Noise", "low": [9000, 400], "decay": 0.3, "drive": 4 },        // the crack of a shot
//         { "wave": "Sine", "pitch": [160, 45], "decay": 0.25 } ] }                 // and its punch
//
// A sound with chords is a piece of music, with a bar for each chord. "|" splits a voice's notes into bars, and the
// notes of a bar are steps of equal length. A voice with fewer bars than chords repeats them:
//
//     { "type": "Sound", "loops": true, "bar": 2.4, "chords": "Am7 F C G", "voices": [
//         { "pitch": [55], "notes": "1 . . 1 . 5 . ." },                            // steps of the chord's scale
//         { "pitch": [220], "notes": ". 357 . 357 | . 357 357 ." },                 // several at once
//         { "pitch": [440], "notes": "E5 - - D5 | C5 . . . | . . . . | . . . ." },  // notes by name; - holds on
//         { "wave": "Noise", "notes": "x . x! ." } ] }                              // at its own pitch; ! is louder
//
// All sounds are made equally loud, whatever the volumes of their voices. Whoever plays a sound chooses its loudness.
#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/space/math.h"

namespace engine {

struct SoundVoice {
    enum class Wave : uint8_t { Sine, Triangle, Saw, Square, Noise };

    Wave wave = Wave::Sine;
    float volume = 1;
    float pan = 0;                  // -1 left, 1 right
    float at = 0;                   // seconds from the start of the sound
    std::vector<float> pitch{440};  // Hz; with two numbers it glides from one to the other
    // How long it swells, stays and dies away, in seconds.
    float attack = 0.002f, hold = 0, decay = 0.3f;
    float glide = 0;  // how long pitch and filters change, in seconds; 0: as long as the decay

    // Overtones as multiples of the pitch. Higher ones are softer and shorter, as in struck wood, metal and glass.
    std::vector<float> partials;
    vec2 modulation{0};  // another tone modulates the frequency: its multiple of the pitch, and its strength
    vec2 vibrato{0};     // times a second, and semitones
    float drive = 0;     // Above 0 the sound is distorted.

    // Filters that keep the frequencies below, above and around a value in Hz. With two numbers the value glides.
    std::vector<float> low, high, band;
    float resonance = 0;  // 0 to 1: how sharply they ring

    // The voice sounds so many times. `fade` multiplies the volume each time, and `scatter` varies them.
    int times = 1;
    float every = 0.1f;  // seconds
    float fade = 1;
    float scatter = 0;  // 0 to 1

    std::string notes;

    static void Describe(Fields<SoundVoice>& fields);
};

// One note of a voice.
struct SoundStrike {
    const SoundVoice* voice;
    double at;         // seconds
    float tuning = 1;  // times the voice's pitch
    float volume = 1;
    float hold = 0;  // seconds that it lasts longer than the voice says
};

struct SoundScore {
    std::vector<SoundVoice> voices;
    float room = 0;        // the strength of the reverberation, 0 to 1
    float roomLength = 1;  // the time in which the reverberation dies away, in seconds
    float roomLow = 6000;  // The reverberation has only frequencies below this, in Hz.
    bool loops = false;    // Only music can loop.
    float bar = 2;         // the length of a bar in seconds
    std::string chords;    // one for each bar: "C", "F#m", "G7", "Bbmaj7", "Am7"
    int seed = 1;          // of noise and scatter

    // Returns all notes, in no particular order. Throws for an unknown chord or note.
    std::vector<SoundStrike> Arrange() const;
    float Measure(const std::vector<SoundStrike>& strikes) const;  // its length, seconds
    AudioSamples Make() const;
};

class Sound : public AudioClip, public SoundScore {
    REFLECTED(Sound, AudioClip)
    static void Describe(Fields<Sound>& fields);
    void AfterRead();

public:
    float GetLength() const override { return _length; }

protected:
    std::function<AudioSamples()> GetMaker() const override;

private:
    float _length = 0;
};

}  // namespace engine
