#pragma once
// The cartridges of a fighter, in the order in which he fires them, and their icons on the screen.
#include <deque>
#include <vector>

#include "engine/scene/component.h"
#include "game/duel/collectable_type.h"
#include "game/names.h"

namespace engine {
class Image;
}

namespace game::Legacy {

class Magazine : public Component {
    REFLECTED(Magazine, Component)
    static void Describe(Fields<Magazine>& fields);

public:
    // One more, fired last. Nothing for a kind that has no icon.
    void SetBullet(CollectableType type);
    CollectableType GetNextBullet() const { return _bullets.empty() ? CollectableType::None : _bullets.front().type; }
    void RemoveBullet();  // of a magazine that isn't empty
    int Count() const { return static_cast<int>(_bullets.size()); }
    void ShowMagazine(bool show);

protected:
    void OnCreate() override;

private:
    // The inactive icon from which those of the magazine are copied.
    struct MagaziseBullet {
        Ref<SceneObject> _ui;
        CollectableType _type = CollectableType::Bullet;

        static void Describe(Fields<MagaziseBullet>& fields);
    };
    struct Cartridge {
        CollectableType type;
        Ref<SceneObject> icon;
    };

    Task<> DestroyInNextFrame(Ref<SceneObject> icon);

    Ref<SceneObject> _back;
    Ref<Image> _backImage;       // behind the cartridges, while there are any
    Ref<SceneObject> _uiVisual;  // the row of cartridges
    std::vector<MagaziseBullet> _bulletTemplates;
    std::deque<Cartridge> _bullets;
};

}  // namespace game::Legacy
