#pragma once
// Audio plays the sources of a run on the sound device. Without a device the sources take the same time, and nothing is
// heard.
#include <future>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/object.h"

namespace engine {

class AudioClip;
class AudioSource;
class Clock;

class Audio {
public:
    static Audio& Current();

    Audio(const Clock& clock, bool isSilent);
    ~Audio();

    bool IsSilent() const { return !_device && !_opening.valid(); }
    void Update();  // once a frame

private:
    friend class AudioClip;
    friend class AudioSource;
    struct Device;

    void FinishOpening();
    void Start(AudioSource& source);
    void Pause(AudioSource& source);
    void Stop(AudioSource& source);
    static void Forget(AudioClip& clip);
    void FollowDevice(AudioSource& source);
    void ReleaseVoice(AudioSource& source);

    const Clock& _clock;
    std::future<std::unique_ptr<Device>> _opening;
    std::unique_ptr<Device> _device;
    std::vector<Ref<AudioSource>> _playing;
    Subscription _onPause;
};

}  // namespace engine
