#pragma once
// Views that pop in, present an item for a while and pop out, all in game time. A new show starts at once and doesn't
// cancel the remaining steps of the one before.
#include "game/screens/cards/views/item_view.h"

namespace engine {
class VideoClip;
class VideoPlayer;
}  // namespace engine

namespace game {

class PoppingView : public AbstractItemView {
    REFLECTED(PoppingView, AbstractItemView)
    static void Describe(Fields<PoppingView>& fields);

protected:
    void PopIn() const;
    void PopOut() const;

    float _duration = 0.35f;  // Seconds of each of the two movements.

private:
    Ref<Transform> _animationsTransform;
    float _backAmount = 1.1f;  // The overshoot of their eases.
};

class AttributableAnimatedNameView : public PoppingView {
    REFLECTED(AttributableAnimatedNameView, PoppingView)
    static void Describe(Fields<AttributableAnimatedNameView>& fields);

public:
    void Initialize(DataRef data) override { Present(std::move(data)).Forget(); }

private:
    Task<> Present(DataRef data);

    Ref<Label> _nameText;
    float _showDuration = 1.5f;  // Seconds between the two movements.
};

// Plays an item's video, and remembers the item only when the video has ended. A missing video ends at once.
class ItemVideoView : public PoppingView {
    REFLECTED(ItemVideoView, PoppingView)
    static void Describe(Fields<ItemVideoView>& fields);

public:
    void Initialize(DataRef data) override { Present(std::move(data)).Forget(); }

private:
    virtual VideoClip* GetClip(const IAttributable& item) const = 0;
    Task<> Present(DataRef data);

    Ref<VideoPlayer> _videoPlayer;
    Ref<SceneObject> _previewSprite;  // A still picture that is seen while the video starts.
};

class PlayerVideoView : public ItemVideoView {
    REFLECTED(PlayerVideoView, ItemVideoView)
    VideoClip* GetClip(const IAttributable& item) const override;
};

class EnemyVideoView : public ItemVideoView {
    REFLECTED(EnemyVideoView, ItemVideoView)
    VideoClip* GetClip(const IAttributable& item) const override;
};

}  // namespace game
