/*
 * Works out the peak and loudness of the game's clips from their samples, and collects sentences
 * about what sounds wrong. MeasureSounds makes all samples, lists which event or key plays which
 * clip at which volume, and fills one SoundTable. MeasureEach has to run first, because
 * MeasureMoments and CompareThunder look up its rows by name. Single clips and moments both go
 * through Mix, so their figures can be compared.
 */
#include "playtest/game/sound_table.h"

#include <cmath>
#include <future>
#include <iomanip>
#include <map>
#include <numeric>
#include <set>
#include <sstream>
#include <stdexcept>

#include "engine/audio/ear_filter.h"
#include "engine/audio/sound.h"
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "game/presentation/audio/audio_config.h"

namespace playtest {

using namespace engine;

namespace {

// A sound or row that must be there.
template <class T>
const T& Find(const std::vector<T>& all, std::string_view name) {
    // The first match wins. The reference points into the vector, so it holds only until that
    // vector grows.
    const auto found = std::ranges::find(all, name, &T::name);
    if (found == all.end()) throw std::runtime_error("there is no sound " + std::string(name));
    return *found;
}

// What starts together, or so soon one after the other that it adds up. Where an event has several clips, all draw the
// same one, which is the loudest case.
struct Moment {
    const char* name;
    std::vector<const char*> events;
    // Each event plays this many times, `every` seconds apart from 0 on: the four rockets start at
    // 0, 0.05, 0.1 and 0.15 seconds. 120 times at 1/120 of a second make one second of ticks.
    int times = 1;
    double every = 0;         // seconds
    bool isOfBattle = false;  // Others must not be louder than a rifle.
};
std::vector<Moment> GetMoments() {
    constexpr double Frame = 1 / 120.0;  // of a fast phone: a count plays its sound in each one
    // An event that is named twice is added twice at the same instants, which doubles its
    // amplitude, about 6 dB more.
    return {{"two counters", {"UI_ItemCount", "UI_ItemCount"}, 120, Frame},
            {"a count of cards", {"UI_CardCount"}, 120, Frame},
            {"a road's marker", {"UI_RoadTick"}, 120, Frame},
            {"three rewards that fly", {"UI_SpawnCurrency", "UI_SpawnCurrency", "UI_SpawnCurrency"}},
            {"four rockets", {"Weapon_RocketShot"}, 4, 0.05, true},
            {"a rocket in a wall", {"Hit_Explosion", "Wall_Collapse"}, 1, 0, true}};
}

class Mix {
public:
    void Add(const AudioSamples& samples, float volume, double at = 0) {
        constexpr float FullScale = 32768;
        // The cast comes before the doubling, so the index is always even and left samples land on
        // left ones. At a rate of 48000, a start at 0.05 seconds would be index 4800.
        const size_t start = 2 * static_cast<size_t>(at * SampleRate);
        // The mix only grows, and new room is filled with silence, so a short sound added late
        // can't cut off a longer one.
        _samples.resize(std::max(_samples.size(), start + samples.size()));
        // Full scale becomes 1. Sums may go beyond it and aren't clipped, so the peak shows by how
        // much.
        for (size_t i = 0; i < samples.size(); ++i) _samples[start + i] += samples[i] * volume / FullScale;
    }

    SoundRow Measure(std::string name, std::string what, bool loops = false) const {
        constexpr double SmallSpeaker = 450;  // Hz
        SoundRow row{std::move(name), std::move(what)};
        row.seconds = _samples.size() / 2.f / SampleRate;
        for (const float sample : _samples) row.peak = std::max(row.peak, std::abs(sample));
        row.loudness = GetLoudness(loops, 0);
        row.loudnessOnPhone = GetLoudness(loops, SmallSpeaker);
        return row;
    }

private:
    // Without the tones below `lowest` Hz.
    float GetLoudness(bool ofAll, double lowest) const {
        constexpr size_t Part = SampleRate / 10, Window = 4;
        // There are at least four parts, so even a very short clip fills one window. Its missing
        // parts count as silence: a click of 0.1 seconds is averaged over 0.4.
        std::vector<double> parts(std::max(_samples.size() / 2 / Part + 1, Window));
        for (const size_t side : {0, 1}) {
            // The filters carry over what they have heard, so each side starts with new ones.
            // Otherwise the end of the left side would leak into the start of the right.
            EarFilter head = EarFilter::OfHead(), ear = EarFilter::Above(38, 0.5);
            EarFilter speaker = EarFilter::Above(lowest, 0.707);
            for (size_t i = 0; 2 * i + side < _samples.size(); ++i) {
                const double heard = ear.Pass(head.Pass(_samples[2 * i + side]));
                const double played = lowest > 0 ? speaker.Pass(heard) : heard;
                // Both sides go into the same parts, so a sound on both counts with the sum of
                // their powers.
                parts[i / Part] += played * played;
            }
        }
        double power = 0;
        if (ofAll) power = std::accumulate(parts.begin(), parts.end(), 0.0) / (_samples.size() / 2.0);
        // The window moves on by one part at a time, so a loud spot isn't missed because it lies
        // across two windows.
        for (size_t i = 0; !ofAll && i + Window <= parts.size(); ++i)
            power = std::max(power, std::accumulate(&parts[i], &parts[i] + Window, 0.0) / (Window * Part));
        // The lower bound keeps the logarithm finite: silence comes out as about -100.7.
        return static_cast<float>(-0.691 + 10 * std::log10(std::max(power, 1e-10)));
    }

    std::vector<float> _samples;  // left and right alternate
};

// Tells how a clip clicks, or nothing.
std::string FindClick(const AudioSamples& samples, bool loops) {
    constexpr int Audible = 330;              // a hundredth of full scale
    constexpr int Around = SampleRate / 100;  // how far a joint is compared with its surroundings
    const auto tell = [](const char* where, int step) {
        return Format("{0} with a step of {1:0.00} of full scale", where, step / 32768.f);
    };
    for (const size_t side : {0, 1}) {
        // `last` is the final sample of this side, not one past it. A loop needs more than
        // `Around` samples on each side, as the steps near both its ends are read below.
        const auto first = samples.begin() + side, last = samples.end() - 2 + side;
        if (!loops) {
            if (std::abs(*first) > Audible) return tell("begins", std::abs(*first));
            if (std::abs(*last) > Audible) return tell("ends", std::abs(*last));
            continue;
        }
        // Noise has steps everywhere, and only a larger one clicks.
        int usual = 0;
        // Moving by two stays on one side. The largest step within a hundredth of a second of
        // either end becomes the measure.
        for (int i = 0; i < 2 * Around; i += 2)
            usual = std::max({usual, std::abs(first[i + 2] - first[i]), std::abs(last[-i] - last[-i - 2])});
        // If the usual step is 400, the joint may jump by up to 2 * 400 + 330 = 1130 before it
        // counts as a click.
        if (std::abs(*first - *last) > 2 * usual + Audible) return tell("starts over", std::abs(*first - *last));
    }
    return {};
}

struct Played {
    std::string name;
    float volume;
    bool loops;
    std::vector<const AudioClip*> clips;
};
// Events come before the single sounds of the config, so Find prefers an event when a key has the
// same name. Data of other kinds is passed over.
std::vector<Played> ListPlayed() {
    const auto& config = Content::Load<game::AudioConfig>("configs/audio");
    std::vector<Played> all;
    for (const auto& event : config.AudioEvents()) {
        all.push_back({event->SoundID(), event->Volume(), event->Loop(), {}});
        for (const auto& clip : event->Clips()) all.back().clips.push_back(clip.Get());
    }
    for (const auto& [key, data] : config.AudioDatas())
        if (const auto* single = Cast<game::SingleAudioData>(data.get())) {
            const std::string& clip = single->AudioClipContract().GetAssetReference().GetName();
            all.push_back({key, single->Volume(), single->Loop(), {&Content::Load<AudioClip>(clip)}});
        }
    return all;
}

using AllSamples = std::map<const AudioClip*, AudioSamples>;
AllSamples MakeSamples() {
    std::vector<std::pair<const Sound*, std::future<AudioSamples>>> making;
    // Each sound is made in a task of its own, and all are started before the first result is
    // awaited. An exception from Make comes out of get() below.
    for (const Sound* sound : Content::LoadAll<Sound>("sounds"))
        making.emplace_back(sound, std::async(std::launch::async, [sound] { return sound->Make(); }));
    AllSamples made;
    for (auto& [sound, samples] : making) made[sound] = samples.get();
    return made;
}

void MeasureEach(const std::vector<Played>& all, const AllSamples& samples, SoundTable& table) {
    // Starts with the paths of all sounds and loses each one that something plays. What remains is
    // reported as unused.
    std::set<std::string> unheard;
    for (const auto& [clip, made] : samples) unheard.insert(clip->GetPath());
    for (const Played& played : all)
        for (const AudioClip* clip : played.clips) {
            Mix mix;
            // at() throws when a clip of the config isn't among the sounds that were made.
            mix.Add(samples.at(clip), played.volume);
            (played.loops ? table.music : table.effects)
                .push_back(mix.Measure(played.name, clip->GetPath(), played.loops));
            if (const std::string click = FindClick(samples.at(clip), played.loops); !click.empty())
                table.faults.push_back(played.name + " " + click + " (" + clip->GetPath() + ")");
            unheard.erase(clip->GetPath());
        }
    for (const std::string& path : unheard) table.faults.push_back("nothing plays " + path);
}

void MeasureMoments(const std::vector<Played>& all, const AllSamples& samples, SoundTable& table) {
    // Needs the finished effects, since the rifle's row is the limit for all moments outside a
    // battle.
    const float rifle = Find(table.effects, "Weapon_SniperShot").loudness;
    for (const Moment& moment : GetMoments()) {
        Mix mix;
        std::string events;
        for (const char* event : moment.events) {
            const Played& played = Find(all, event);
            // Only the first clip is used, so an event named in a moment must have one.
            for (int i = 0; i < moment.times; ++i)
                mix.Add(samples.at(played.clips.front()), played.volume, i * moment.every);
            events += (events.empty() ? "" : " + ") + played.name;
        }
        // The reference is good until the next row is added, so it is used only within this round.
        const SoundRow& row = table.moments.emplace_back(mix.Measure(moment.name, events));
        if (!moment.isOfBattle && row.loudness > rifle)
            table.faults.push_back(Format("{0}: {1:F1} LUFS, louder than a rifle", row.name, row.loudness));
    }
}

void CompareThunder(SoundTable& table) {
    constexpr float Most = 3;
    // An effect at -20 LUFS over music at -24 is 4 dB louder and counts as a fault. Exactly 3 is
    // still allowed.
    const float above = Find(table.effects, "Thunder").loudness - Find(table.music, "Ambient_Storm").loudness;
    if (above > Most)
        table.faults.push_back(Format("Thunder is {0:F1} dB louder than the storm's music, not {1}", above, Most));
}

void Write(std::ostream& out, const char* heading, const std::vector<SoundRow>& rows) {
    constexpr int Name = 28, Bar = 25;
    constexpr float Softest = -50;  // LUFS: the bar has a mark for every two decibels above
    out << '\n' << std::left << std::setw(Name) << heading << "  LUFS  phone   peak  seconds\n" << std::fixed;
    for (const SoundRow& row : rows) {
        // A row at -20 LUFS gets (-20 + 50) / 2 = 15 marks, and one at -50 or below gets none. The
        // bar's 25 places are full at 0 LUFS.
        const int marks = std::max(static_cast<int>((row.loudness - Softest) / 2), 0);
        out << std::left << std::setw(Name) << row.name << std::right << std::setprecision(1) << std::setw(6)
            << row.loudness << std::setw(7) << row.loudnessOnPhone << std::setprecision(2) << std::setw(7) << row.peak
            << std::setw(9) << row.seconds << "  " << std::left << std::setw(Bar) << std::string(marks, '=') << row.what
            << '\n';
    }
}

}  // namespace

std::string SoundTable::ToText() const {
    std::ostringstream out;
    Write(out, "Effects", effects);
    Write(out, "Music", music);
    Write(out, "Heard together", moments);
    out << '\n' << (faults.empty() ? "No fault was found." : "Faults:") << '\n';
    for (const std::string& fault : faults) out << "  " << fault << '\n';
    return out.str();
}

SoundTable MeasureSounds() {
    const AllSamples samples = MakeSamples();
    const std::vector<Played> all = ListPlayed();
    SoundTable table;
    MeasureEach(all, samples, table);
    MeasureMoments(all, samples, table);
    CompareThunder(table);
    // Sorted only for the reader. The comparisons above find their rows by name and don't depend
    // on the order.
    for (auto* rows : {&table.effects, &table.music, &table.moments})
        std::ranges::sort(*rows, std::greater(), &SoundRow::loudness);
    return table;
}

}  // namespace playtest
