#pragma once
// Sounds and music that content describes: voices that each say how one noise or tone begins, changes and dies away.
//
//     { "type": "Sound", "room": 0.2, "voices": [
//         { "wave": "Noise", "low": [9000, 400], "decay": 0.3, "drive": 4 },        // the crack of a shot
//         { "wave": "Sine", "pitch": [160, 45], "decay": 0.25 } ] }                 // and its punch
//
// With chords it is a piece of music, a bar for each. A voice's notes are split into bars by "|", a bar into steps of
// equal length, and when its bars are over they begin again:
//
//     { "type": "Sound", "loops": true, "bar": 2.4, "chords": "Am7 F C G", "voices": [
//         { "pitch": [55], "notes": "1 . . 1 . 5 . ." },                            // steps of the chord's scale
//         { "pitch": [220], "notes": ". 357 . 357 | . 357 357 ." },                 // several at once
//         { "pitch": [440], "notes": "E5 - - D5 | C5 . . . | . . . . | . . . ." },  // notes by name; - holds on
//         { "wave": "Noise", "notes": "x . x! ." } ] }                              // at its own pitch; ! is louder
//
// All sounds come out equally loud, whatever their voices say: the loudness of one against another is up to who plays it.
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
    float at = 0;                   // seconds
    std::vector<float> pitch{440};  // Hz; with two numbers it glides from one to the other
    // How it swells and dies away, in seconds.
    float attack = 0.002f, hold = 0, decay = 0.3f;
    float glide = 0;  // seconds for pitch and filters to get where they go; 0: as long as the decay

    std::vector<float> partials;  // more tones, as multiples of the pitch; the higher, the softer and shorter: struck
                                  // wood, metal and glass
    vec2 modulation{0};           // a tone of so many times the pitch shakes it, by so much: bells, plucked strings
    vec2 vibrato{0};              // so often a second, by so many semitones
    float drive = 0;              // above 0 it is distorted, and rougher

    // Filters, in Hz, each from one number to another: only what is below, above or around is heard.
    std::vector<float> low, high, band;
    float resonance = 0;  // 0 to 1: how sharply they ring

    // The same again and again, each time so much softer and, by `scatter`, later, higher or lower.
    int times = 1;
    float every = 0.1f;  // seconds
    float fade = 1;
    float scatter = 0;  // 0 to 1

    std::string notes;

    static void Describe(Fields<SoundVoice>& fields);
};

// One sounding of a voice.
struct SoundStrike {
    const SoundVoice* voice;
    double at;         // seconds
    float tuning = 1;  // times the voice's pitch
    float volume = 1;
    float hold = 0;  // seconds longer than the voice says
};

struct SoundScore {
    std::vector<SoundVoice> voices;
    float room = 0;        // how much of it comes back from around, 0 to 1
    float roomLength = 1;  // seconds until that has died away
    float roomLow = 6000;  // Hz; what comes back is below: little in the open, much in a hall
    bool loops = false;    // its end goes on in its beginning; music only
    float bar = 2;         // seconds
    std::string chords;    // one for each bar: "C", "F#m", "G7", "Bbmaj7", "Am7"
    int seed = 1;          // of noise and scatter

    // In no order. Fails for a chord or a note that there isn't.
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
