/*
 * Keeps the list of playing sources and moves each of them along once a frame. With a device, a
 * source gets its voice and its clip's buffer on demand, and the state of the voice tells when the
 * sound is over; without one, the elapsed time decides. The device opens on another thread and is
 * taken over by Update, so a source started earlier gets its voice later. Stopping only clears a
 * source's state, and the next Update takes it off the list.
 */
#include "engine/audio/audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdlib>
#include <filesystem>

#include "engine/application.h"
#include "engine/audio/audio_source.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/space/math.h"

namespace engine {

// Tells whether there can be a sound device. OpenAL isn't asked without one, because it would write errors to stderr.
static bool HasSound() {
#if defined(__linux__) && !defined(__ANDROID__)
    const char* const session = std::getenv("XDG_RUNTIME_DIR");
    const std::filesystem::path servers = session ? session : "/run";
    // With an error code, exists() returns false for a path that can't be examined, where it would
    // otherwise throw.
    std::error_code ignored;
    return std::getenv("PULSE_SERVER") || std::filesystem::exists("/dev/snd", ignored) ||
           std::filesystem::exists(servers / "pulse", ignored) ||
           std::filesystem::exists(servers / "pipewire-0", ignored);
#else
    return true;
#endif
}

struct Audio::Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;

    // Also cleans up after an Open that failed halfway, so either pointer may be null. The context
    // must not be current when it is destroyed, and it has to go before its device.
    ~Device() {
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    // Returns null when there is no device.
    static std::unique_ptr<Device> Open() {
        if (!HasSound()) return nullptr;
        auto opened = std::make_unique<Device>();
        opened->device = alcOpenDevice(nullptr);
        if (!opened->device) return nullptr;
        // The limiter keeps sounds that begin together, such as the pellets of a shell, from clipping.
        constexpr ALCint Limiter[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
        const bool hasLimiter = alcIsExtensionPresent(opened->device, "ALC_SOFT_output_limiter");
        opened->context = alcCreateContext(opened->device, hasLimiter ? Limiter : nullptr);
        return opened->context && alcMakeContextCurrent(opened->context) ? std::move(opened) : nullptr;
    }
    void SetPaused(bool isPaused) {
        const char* const name = isPaused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
        // Pausing a device is an extension of OpenAL, so the function is looked up by name. Both
        // functions have the same signature, and without the extension nothing happens.
        if (auto* function = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(device, name))) function(device);
    }
};

Audio& Audio::Current() { return *Application::Current().audio; }

// A device may take a tenth of a second to open: the first picture doesn't wait for it.
Audio::Audio(const Clock& clock, bool isSilent) : _clock(clock) {
    if (!isSilent) _opening = std::async(std::launch::async, &Device::Open);
}
// Stands here because the members can be destroyed only where Device is a complete type. A device
// that is still opening is waited for.
Audio::~Audio() = default;

void Audio::FinishOpening() {
    // Waiting for zero seconds only asks, so no frame is held up. get() then leaves the future
    // invalid, and this function does its work once.
    if (!_opening.valid() || _opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    _device = _opening.get();
    if (_device)
        _onPause = Application::Current().OnPause.Subscribe([this](bool isPaused) { _device->SetPaused(isPaused); });
    else
        Log::Warning("No sound device can be opened: the game is silent.");
}

void Audio::Start(AudioSource& source) {
    source._isPlaying = true;
    // A source stopped or paused and played again within one frame is still listed. A second entry
    // would advance its place twice a frame.
    if (std::ranges::find(_playing, &source) == _playing.end()) _playing.push_back(&source);
    source._clip->Load();
    // A voice that still exists here was paused, since Stop deletes it, so it goes on from where
    // it halted.
    if (source._voice)
        alSourcePlay(source._voice);
    else if (_device)
        FollowDevice(source);
}

void Audio::Pause(AudioSource& source) {
    source._isPlaying = false;
    if (source._voice) alSourcePause(source._voice);
}

void Audio::Stop(AudioSource& source) {
    source._isPlaying = false;
    source._place = 0;
    ReleaseVoice(source);
}

void Audio::ReleaseVoice(AudioSource& source) {
    if (source._voice) alDeleteSources(1, &source._voice);
    source._voice = 0;
}

void Audio::Forget(AudioClip& clip) {
    if (!alcGetCurrentContext()) return;  // The device is closed, and the buffer with it.
    // Clears an older error, which would otherwise pass for one of the deletion. OpenAL refuses to
    // delete a buffer that a voice uses; `_buffer` then stays set and the clip remains loaded.
    alGetError();
    alDeleteBuffers(1, &clip._buffer);
    if (alGetError() == AL_NO_ERROR) clip._buffer = 0;
}

void Audio::Update() {
    FinishOpening();
    std::erase_if(_playing, [](const Ref<AudioSource>& source) { return !source || !source->_isPlaying; });
    for (size_t i = 0; i < _playing.size(); ++i) {
        AudioSource& source = *_playing[i];
        if (!source._clip) {
            Stop(source);
            continue;
        }
        // Unscaled time, so the place doesn't follow the game's time scale. At pitch 2, a frame of
        // 0.02 seconds adds 0.04.
        source._place += double(_clock.GetUnscaledDelta()) * source.pitch;
        if (_device)
            FollowDevice(source);
        else if (IsSilent() && !source.loops && source._place >= source._clip->GetLength())
            Stop(source);
    }
}

void Audio::FollowDevice(AudioSource& source) {
    AudioClip& clip = *source._clip;
    if (!clip.IsLoaded()) return;  // It will begin once its samples are made.
    if (!clip._buffer) {
        // get() empties the future, so from here on `_buffer` alone marks the clip as loaded.
        // OpenAL copies the samples, and this vector may go.
        const AudioSamples samples = clip._samples.get();
        alGenBuffers(1, &clip._buffer);
        alBufferData(clip._buffer, AL_FORMAT_STEREO16, samples.data(), ALsizei(samples.size() * sizeof(samples[0])),
                     SampleRate);
    }
    const bool isNew = !source._voice;
    if (isNew) {
        alGenSources(1, &source._voice);
        if (!source._voice) return Stop(source);  // Too many sources play already.
        alSourcei(source._voice, AL_BUFFER, ALint(clip._buffer));
    }
    // Decibels become a factor: -20 gives 0.1, and 0 gives 1.
    const float groupVolume = source.group ? std::pow(10.f, source.group->volume / 20) : 1;
    alSourcef(source._voice, AL_GAIN, source.isMuted ? 0 : Clamp01(source.volume) * groupVolume);
    alSourcef(source._voice, AL_PITCH, std::max(source.pitch, 0.01f));
    alSourcei(source._voice, AL_LOOPING, source.loops);
    if (isNew) return alSourcePlay(source._voice);

    // The initial value stands if the query fails, so an error doesn't end the sound.
    ALint state = AL_PLAYING;
    alGetSourcei(source._voice, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) Stop(source);
}

}  // namespace engine
