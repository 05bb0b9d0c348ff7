#pragma once
// Something that can be heard. An asset: sources share it. Its samples are made on another thread, when something first
// plays it or asks for it ahead of use; without a sound device never. Its length is known at once.
#include <cstdint>
#include <functional>
#include <future>
#include <vector>

#include "engine/base/object.h"

namespace engine {

// Left and right in turn, 48,000 pairs a second.
using AudioSamples = std::vector<int16_t>;
inline constexpr int SampleRate = 48000;

class AudioClip : public Object {
    REFLECTED(AudioClip, Object)
public:
    ~AudioClip() override;

    virtual float GetLength() const = 0;  // seconds

    void Load();  // begins to make the samples, if nobody has
    bool IsLoaded() const;
    void Unload();  // forgets the samples, unless something plays them

protected:
    // Makes the samples; called on another thread, also when the clip is gone.
    virtual std::function<AudioSamples()> GetMaker() const = 0;

private:
    friend class Audio;

    std::future<AudioSamples> _samples;
    uint32_t _buffer = 0;  // of the device, once it has them
};

}  // namespace engine
