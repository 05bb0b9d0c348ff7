#pragma once
// Short films on a canvas. A video is a template of pictures whose root has a VideoClip, which moves them:
//
//     { "name": "Wink", "transform": "RectTransform", "size": [200, 200],
//       "components": [ { "type": "VideoClip", "animation": { "length": 1.5, "tracks": [ ... ] } } ],
//       "children": [ { "name": "Face", "components": [ { "type": "Image", "sprite": "emoji/wink" } ] } ] }
//
// Drawn frames are children that the tracks switch on in turn.
//
//     player.SetClip(clip);
//     player.Prepare();
//     player.Play();
//     co_await player.WaitForEnd();
#include "engine/scene/component.h"
#include "engine/tasks/task.h"

namespace engine {

class Clip;
class ClipPlayer;

class VideoClip : public Component {
    REFLECTED(VideoClip, Component)
    static void Describe(Fields<VideoClip>& fields);
    void AfterRead();

public:
    const Clip& GetAnimation() const { return *_animation; }
    float GetLength() const;  // seconds

private:
    std::shared_ptr<Clip> _animation;
};

// Shows a video in the middle of its rectangle, as large as fits. It plays in game time and stops when it is disabled.
class VideoPlayer : public Component {
    REFLECTED(VideoPlayer, Component)
    static void Describe(Fields<VideoPlayer>& fields);

public:
    static constexpr float FrameRate = 30;  // only for GetFrame: the pictures move smoothly

    // Raised each time the video reaches its end, but not by Stop. A missing video ends inside Play.
    Event<> OnEnded;

    bool loops = false;

    VideoClip* GetClip() const { return _clip.Get(); }
    // Another clip stops the one that plays and removes its picture. The clip may be none.
    void SetClip(VideoClip* clip);

    // Builds the picture without showing it, so that Play has nothing left to do. The player may be inactive.
    void Prepare();
    bool IsPrepared() const { return _isPrepared; }
    // Plays from the present time, or from the start after the end or a Stop. It prepares the video if necessary.
    void Play();
    // The picture stays as it is until Clear or the next Play.
    void Stop();
    void Clear();
    bool IsPlaying() const { return _isPlaying; }

    float GetTime() const { return _time; }  // seconds
    void SetTime(float seconds);
    int GetFrame() const { return static_cast<int>(_time * FrameRate); }

    // Completes at the next end or Stop, and at once when nothing is playing.
    Task<> WaitForEnd() { return WaitForEnd(this); }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

private:
    // The task is no member, so that it also completes when the player is destroyed.
    static Task<> WaitForEnd(Ref<VideoPlayer> player);
    void Show();
    void End();

    Ref<VideoClip> _clip;
    bool _playsAtOnce = false;  // whenever the object becomes active
    bool _covers = false;       // the video fills the whole rectangle and may overhang it, as a background does

    Ref<ClipPlayer> _picture;
    float _time = 0;
    int _endings = 0;
    bool _isPrepared = false;
    bool _isPlaying = false;
};

}  // namespace engine
