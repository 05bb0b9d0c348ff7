#pragma once
// The screen layer of a run: fits canvases, lays them out, draws them, and tells what is seen where. Game code works with
// canvases and elements; it comes here for what concerns all of them.
#include <memory>
#include <vector>

#include "engine/input/shown_elements.h"
#include "engine/ui/layout.h"

namespace engine {

class Camera;
class Canvas;
class Font;
class Graphic;
class Graphics;
class Input;
class Pointers;
class Sprite;
class Sprites;
class TextStyle;
class UiBatch;
struct IOverlay;

class Ui : public IShownElements {
public:
    static Ui& Current();

    Ui(Input& input, Graphics& graphics);
    ~Ui() override;

    Layout layout;
    const std::unique_ptr<Pointers> pointers;
    // While this is off, no element feels a finger or the wheel. A press that has begun ends without a click.
    bool takesInput = true;
    std::vector<const IOverlay*> overlays;  // from back to front; each adds and removes itself

    // Once a frame, after all updates; at any time to have all positions up to date at once.
    void Update();
    const Sprites& GetSprites();
    const TextStyle& GetUsualStyle();  // of labels that have none

    // ---- what is where

    struct Hit {
        Graphic* graphic;
        const Canvas* canvas;  // the one at the top of its tree
    };
    // All that catches a finger there, topmost first. Nothing does below an overlay.
    std::vector<Hit> FindAt(glm::vec2 screenPoint);
    const IOverlay* FindOverlayAt(glm::vec2 screenPoint) const;  // the topmost one, or none

    std::optional<ShownElement> FindShown(std::string_view name) override;
    std::vector<ShownElement> ListShown() override;
    // None when nothing of this object is on the screen.
    std::optional<ShownElement> Describe(const SceneObject& object);

    // ---- for elements

    // Something is seen in another way or place.
    void MarkChanged() { _isChanged = true; }

private:
    friend class Canvas;

    // A graphic as it is seen, with all that the objects above it do to it.
    struct Seen {
        Graphic* graphic;
        uint32_t sheet;
        float alpha;
        bool catches;
        Rect clip;  // pixels
        glm::mat3 toPixels;
    };
    // Canvases that are drawn as one.
    struct Sheet {
        const Canvas* root;
        int layer, order;
    };
    struct Above {
        uint32_t sheet;
        float alpha;
        bool catches;
        Rect clip;
        glm::mat4 worldToPixels;
    };
    struct Batch {
        const Camera* camera;
        std::unique_ptr<UiBatch> batch;
        bool isFilled = false;
    };

    const std::vector<Seen>& GetSeen();  // from back to front
    void Collect(const SceneObject& object, Above above);
    // What belongs to this camera, or without one what lies over all cameras. Nothing is built anew unless something
    // changed.
    void Draw(const Camera* camera);
    // The last graphic that hides all that was drawn on the screen before it; none when the world shows through.
    const Seen* FindCover();
    bool CoversScreen(const Seen& seen);
    bool IsOpaque(const Sprite& sprite);
    void HideCoveredCameras();
    bool IsDrawnBy(const Camera* camera) const;
    void Add(const Seen& seen, UiBatch& batch);
    std::vector<ShownElement> ListOverlays() const;
    static glm::vec2 GetScreenSize(const Camera* camera);

    Graphics& _graphics;
    Subscription _onFrame, _onCamera, _onOverlay;
    std::vector<Canvas*> _canvases;  // enabled ones
    bool _isChanged = true;
    std::vector<Seen> _seen;
    std::vector<Sheet> _sheets;
    std::vector<glm::mat4> _cameraMatrices;  // of the canvases, when _seen was made
    std::vector<Batch> _batches;
    std::vector<std::pair<Ref<const Sprite>, bool>> _opaqueSprites;  // those that have been looked at, and the answer
    std::unique_ptr<Sprites> _sprites;
    std::unique_ptr<Font> _font;
    std::unique_ptr<TextStyle> _usualStyle;
};

}  // namespace engine
