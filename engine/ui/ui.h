#pragma once
// The user interface of a run. It fits the canvases to the screen, lays them out, draws them, and tells what is seen
// where. Game code works with canvases and elements, and needs this class only for what concerns all of them.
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

    // The frame calls this after all updates. Call it yourself when you need positions up to date before that.
    void Update();
    const Sprites& GetSprites();
    const TextStyle& GetUsualStyle();  // for labels without a style of their own

    // ---- what is where

    struct Hit {
        Graphic* graphic;
        const Canvas* canvas;  // the one at the top of its tree
    };
    // Returns all that catches a finger at this point, topmost first. Nothing below an overlay does.
    std::vector<Hit> FindAt(glm::vec2 screenPoint);
    const IOverlay* FindOverlayAt(glm::vec2 screenPoint) const;  // the topmost one, or none

    std::optional<ShownElement> FindShown(std::string_view name) override;
    std::vector<ShownElement> ListShown() override;
    // Returns nothing when no part of the object is on the screen.
    std::optional<ShownElement> Describe(const SceneObject& object);

    // ---- for elements

    // Elements call this when they look different or have moved.
    void MarkChanged() { _isChanged = true; }

private:
    friend class Canvas;

    // A graphic on the screen, with the combined effects of the objects above it.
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
    // Draws the canvases of this camera or, without one, those that lie over all cameras. The batches are built anew
    // only after a change.
    void Draw(const Camera* camera);
    // Returns the last graphic that hides everything drawn on the screen before it, or null.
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
