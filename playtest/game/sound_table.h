#pragma once
// Measures all that the game can play, for ./bench sounds. Nothing is played: the samples are mixed as the game would.
#include <string>
#include <vector>

namespace playtest {

struct SoundRow {
    std::string name;  // of the event, the key or the moment
    std::string what;  // the file, or the events that are heard together
    float seconds = 0;
    float peak = 0;             // 1 is full scale; the game's limiter holds back what is above
    float loudness = 0;         // LUFS at the volume of the event: of the loudest 0.4 s, or of a whole loop
    float loudnessOnPhone = 0;  // the same without the deep tones, which small speakers hardly play
};

struct SoundTable {
    std::vector<SoundRow> effects, music, moments;  // the loudest first
    std::vector<std::string> faults;                // what a player would notice, a sentence each

    std::string ToText() const;
};

// Needs an application, whose content it measures.
SoundTable MeasureSounds();

}  // namespace playtest
