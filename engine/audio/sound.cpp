/*
 * Turns the description of a sound into a flat list of strikes, each with its own time, tuning,
 * volume and hold, and measures how long the sound lasts. Arrange reads chords and notes first and
 * scatters the finished strikes last. Reading a sound arranges it once for its length, so text
 * that names no chord or note already throws there.
 */
#include "engine/audio/sound.h"

#include <stdexcept>

#include "engine/base/random.h"
#include "engine/base/register.h"

namespace engine {

REGISTER(Sound)
void Sound::Describe(Fields<Sound>& fields) { FIELDS(voices, room, roomLength, roomLow, loops, bar, chords, seed); }
void SoundVoice::Describe(Fields<SoundVoice>& fields) {
    FIELDS(wave, volume, pan, at, pitch, attack, hold, decay, glide, partials, modulation, vibrato, drive);
    FIELDS(low, high, band, resonance, times, every, fade, scatter, notes);
}

void Sound::AfterRead() { _length = Measure(Arrange()); }

// The function carries its own copy of the score, so the thread that runs it needs nothing of the
// clip.
std::function<AudioSamples()> Sound::GetMaker() const {
    return [score = SoundScore(*this)] { return score.Make(); };
}

// ---- notes

namespace {

// Semitones above C.
constexpr int Scale[] = {0, 2, 4, 5, 7, 9, 11};
// Takes the letter and its signs off the front of `text` and leaves the rest to the caller: "F#m"
// returns 6 and leaves "m". The result isn't wrapped into an octave, so "Cb" is -1.
int ReadTone(std::string_view& text) {
    constexpr std::string_view Names = "CDEFGAB";
    const size_t name = text.empty() ? Names.npos : Names.find(text[0]);
    if (name == Names.npos) throw std::runtime_error("there is no note \"" + std::string(text) + "\"");
    int tone = Scale[name];
    text.remove_prefix(1);
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) tone += text[0] == '#' ? 1 : -1;
    return tone;
}

struct Chord {
    int root = 0;
    bool isMinor = false;
    int seventh = 10;

    explicit Chord(std::string_view text) {
        root = ReadTone(text);
        const std::string_view kind = text;
        isMinor = kind == "m" || kind == "m7";
        if (kind == "maj7") seventh = 11;
        if (!isMinor && !kind.empty() && kind != "7" && kind != "maj7")
            throw std::runtime_error("there is no chord of the kind \"" + std::string(kind) + "\"");
    }
    // Steps count from 1 on the major scale above the root; only the third and the seventh depend
    // on the chord. For "Am7", step 3 is 9 + 3 = 12. Steps 8 and 9 return the tones of 1 and 2,
    // and Arrange adds the octave.
    int GetTone(int step) const {
        if (step == 3 && isMinor) return root + 3;
        if (step == 7) return root + seventh;
        return root + Scale[(step - 1) % 7];
    }
};

// Repeated spaces make no empty parts, but an empty bar between two "|" is kept and lasts as a
// silent bar. The parts point into `text`, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const size_t end = std::min(text.find(separator), text.size());
        if (separator != ' ' || end > 0) parts.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

// Returns the factor by which a tone lies above `pitch`, within one octave.
float GetTuning(int tone, float pitch) {
    constexpr float MiddleC = 261.63f;
    // The margin of 0.02 octaves keeps a tone that rounding puts just below `pitch` near factor 1,
    // where it would otherwise jump to nearly 2. An A at pitch 220 gives about 0.25 + 0.75 + 0.02
    // = 1.02, and thus a factor of 1.
    const float octaves = std::log2(MiddleC / pitch) + tone / 12.f + 0.02f;
    return std::exp2(octaves - std::floor(octaves) - 0.02f);
}

}  // namespace

// The strikes point into `voices`, so they hold only while that vector stays as it is.
std::vector<SoundStrike> SoundScore::Arrange() const {
    std::vector<Chord> harmony;
    for (const std::string_view chord : Split(chords, ' ')) harmony.emplace_back(chord);

    std::vector<SoundStrike> strikes;
    for (const SoundVoice& voice : voices) {
        if (voice.pitch.empty()) throw std::runtime_error("a voice has no pitch");
        if (voice.notes.empty()) {
            float volume = voice.volume;
            for (int i = 0; i < voice.times; ++i, volume *= voice.fade)
                strikes.push_back({&voice, voice.at + i * voice.every, 1, volume});
            continue;
        }
        const auto bars = Split(voice.notes, '|');
        // The longer of the two decides, and the shorter repeats. `notes` isn't empty here, so
        // there is at least one bar to divide by.
        const size_t barCount = std::max(harmony.size(), bars.size());
        for (size_t i = 0; i < barCount; ++i) {
            const auto steps = Split(bars[i % bars.size()], ' ');
            const float step = bar / std::max<size_t>(steps.size(), 1);
            size_t held = strikes.size();  // The notes from here on are held by a "-".
            for (size_t k = 0; k < steps.size(); ++k) {
                std::string_view note = steps[k];
                if (note == "-") {
                    for (size_t h = held; h < strikes.size(); ++h) strikes[h].hold += step;
                    continue;
                }
                // Moves on even for a rest, so a "-" after "." lengthens nothing. After "357" it
                // lengthens all three. In a bar of 2.4 seconds, "E5 - - D5" holds E5 for 1.2
                // seconds more.
                held = strikes.size();
                if (note == ".") continue;
                SoundStrike strike{&voice, voice.at + i * bar + k * step, 1, voice.volume};
                if (note.ends_with('!')) {
                    strike.volume *= 1.5f;
                    note.remove_suffix(1);
                }
                if (note == "x") {
                    strikes.push_back(strike);
                } else if (note[0] >= '1' && note[0] <= '9') {
                    if (harmony.empty()) throw std::runtime_error("steps of a scale need chords");
                    for (const char digit : note) {
                        if (digit < '1' || digit > '9')
                            throw std::runtime_error("there is no note \"" + std::string(note) + "\"");
                        const int tone = harmony[i % harmony.size()].GetTone(digit - '0');
                        strike.tuning = GetTuning(tone, voice.pitch[0]) * (digit >= '8' ? 2 : 1);
                        strikes.push_back(strike);
                    }
                } else {
                    const int tone = ReadTone(note);
                    if (note.size() != 1 || note[0] < '0' || note[0] > '9')
                        throw std::runtime_error("\"" + std::string(steps[k]) + "\" names no octave");
                    // Octave 4 begins at middle C. "A4" is 261.63 * 2^0.75, about 440 Hz, so its
                    // tuning is 1 for a voice whose first pitch is 440.
                    strike.tuning = 261.63f * std::exp2(tone / 12.f + (note[0] - '4')) / voice.pitch[0];
                    strikes.push_back(strike);
                }
            }
        }
    }

    // Starts anew from `seed` at each call, so the length measured after reading also fits later
    // arrangements.
    RandomStream random(uint64_t(seed), 1);
    for (SoundStrike& strike : strikes) {
        const SoundVoice& voice = *strike.voice;
        if (voice.scatter <= 0) continue;
        strike.volume *= 1 - voice.scatter * random.Value() * 0.6f;
        // Without notes, time varies with `every` and pitch by up to half an octave either way.
        // Written notes keep their tuning, so that chords stay in tune.
        if (voice.notes.empty()) {
            strike.at += voice.scatter * random.Value() * voice.every;
            strike.tuning *= std::exp2(voice.scatter * random.Range(-0.5f, 0.5f));
        } else {
            strike.at += voice.scatter * random.Value() * 0.03f;
        }
    }
    return strikes;
}

float SoundScore::Measure(const std::vector<SoundStrike>& strikes) const {
    // A loop lasts whole bars, and tails beyond them don't count: four chords with a bar of 2.4
    // make 9.6 seconds.
    if (loops) {
        size_t bars = Split(chords, ' ').size();
        for (const SoundVoice& voice : voices) bars = std::max(bars, Split(voice.notes, '|').size());
        return std::max<size_t>(bars, 1) * bar;
    }
    double end = 0;
    for (const SoundStrike& strike : strikes) {
        const SoundVoice& voice = *strike.voice;
        const double loudEnd = strike.at + voice.attack + voice.hold + strike.hold;
        end = std::max(end, loudEnd + voice.decay);
        // Decay and reverberation run side by side, so the longer one counts: with a decay of 0.3
        // and a `roomLength` of 1, the tail is 1 second.
        if (room > 0) end = std::max(end, loudEnd + roomLength);
    }
    return float(end);
}

}  // namespace engine
