#pragma once
// A clip is something that can be heard. It is an asset, which audio sources share. Its length is known at once. Its
// samples are made on another thread when somebody first plays or loads it, and never without a sound device.
#include <cstdint>
#include <functional>
#include <future>
#include <vector>

#include "engine/content/asset.h"

namespace engine {

// Samples for the left and the right ear alternate.
using AudioSamples = std::vector<int16_t>;
inline constexpr int SampleRate = 48000;

class AudioClip : public Asset {
    REFLECTED(AudioClip, Asset)
public:
    ~AudioClip() override;

    virtual float GetLength() const = 0;  // seconds

    void Load();  // Begins to make the samples, unless that has begun already.
    bool IsLoaded() const;
    void Unload();  // Frees the samples, unless a source is playing them.

protected:
    // Returns a function that makes the samples. It runs on another thread, and may outlive the clip.
    virtual std::function<AudioSamples()> GetMaker() const = 0;

private:
    friend class Audio;

    std::future<AudioSamples> _samples;
    uint32_t _buffer = 0;  // the device's buffer with the samples, or 0
};

}  // namespace engine
