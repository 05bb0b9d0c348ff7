/*
 * Flattens the trees of canvases into one list of graphics from back to front, and answers from it
 * both what to draw and what lies at a point. GetSeen makes the list by walking down from each
 * root canvas, and keeps it until something is marked as changed or a canvas gets another matrix.
 * Events of the graphics first hide the cameras that an opaque image covers, then draw one batch
 * for each camera and one for the canvases without a camera. Searches for pressed or named
 * elements read the same list, so they agree with the picture. Indices into `_sheets` hold only
 * for the list they were made with.
 */
#include "engine/ui/ui.h"

#include <algorithm>
#include <filesystem>

#include "engine/application.h"
#include "engine/content/content_folder.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/ui_batch.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/overlay.h"
#include "engine/ui/pointers.h"
#include "engine/ui/sprite.h"

namespace engine {

namespace {

// The third component is the perspective divisor, which stays constant when the rectangle faces
// the camera.
glm::vec2 Project(const glm::mat3& toPixels, glm::vec2 point) {
    const glm::vec3 projected = toPixels * glm::vec3(point, 1);
    return glm::vec2(projected) / projected.z;
}

// Returns the upright box around the four projected corners, which is larger than the rectangle
// itself when that is turned.
Rect GetPixels(const glm::mat3& toPixels, const Rect& rect) {
    Rect pixels{glm::vec2(1e9f), glm::vec2(-1e9f)};
    for (const glm::vec2 corner : {rect.min, {rect.min.x, rect.max.y}, rect.max, {rect.max.x, rect.min.y}}) {
        const glm::vec2 point = Project(toPixels, corner);
        pixels.min = glm::min(pixels.min, point);
        pixels.max = glm::max(pixels.max, point);
    }
    return pixels;
}

constexpr Rect Everywhere{glm::vec2(-1e9f), glm::vec2(1e9f)};

}  // namespace

Ui& Ui::Current() { return *Application::Current().ui; }

Ui::Ui(Input& input, Graphics& graphics)
    : pointers(std::make_unique<Pointers>(input)),
      _graphics(graphics),
      _onFrame(graphics.OnBeforeFrame.Subscribe([this] { HideCoveredCameras(); })),
      _onCamera(graphics.OnAfterCamera.Subscribe([this](Camera& camera) { Draw(&camera); })),
      _onOverlay(graphics.OnOverlay.Subscribe([this] { Draw(nullptr); })) {}
// Defined here because the header only declares the types that its unique_ptrs must delete.
Ui::~Ui() = default;

// The roots get their size first, as the layout arranges from them downwards.
void Ui::Update() {
    for (size_t i = 0; i < _canvases.size(); ++i)
        if (_canvases[i]->IsRoot()) _canvases[i]->FitToScreen();
    layout.Update();
}

const Sprites& Ui::GetSprites() {
    if (!_sprites) _sprites = std::make_unique<Sprites>(GetSpritesFolder());
    return *_sprites;
}

// The style refers to a font that this object owns, so both are made together on first use and
// kept.
const TextStyle& Ui::GetUsualStyle() {
    if (!_usualStyle) {
        _font = std::make_unique<Font>();
        _usualStyle = std::make_unique<TextStyle>();
        _usualStyle->font = _font.get();
    }
    return *_usualStyle;
}

// ---- what is seen

const std::vector<Ui::Seen>& Ui::GetSeen() {
    std::vector<glm::mat4> matrices;
    for (const Canvas* canvas : _canvases) matrices.push_back(canvas->GetWorldToPixels());
    // A camera may move without anyone calling MarkChanged, so the matrices are compared too.
    if (!_isChanged && matrices == _cameraMatrices) return _seen;
    _cameraMatrices = std::move(matrices);
    // Cleared before the walk, so that a change marked during it leads to a new list next time.
    _isChanged = false;
    _seen.clear();
    _sheets.clear();
    for (size_t i = 0; i < _canvases.size(); ++i)
        if (_canvases[i]->IsRoot()) Collect(_canvases[i]->GetObject(), {0, 1, true, Everywhere, _cameraMatrices[i]});
    // The camera of a batch serves only as a key for comparison here. The batches that stay are
    // filled again when next drawn.
    std::erase_if(_batches, [this](const Batch& batch) { return !IsDrawnBy(batch.camera); });
    for (Batch& batch : _batches) batch.isFilled = false;

    // What overrides its place in the drawing order goes there, with all that lies on it.
    std::vector<uint32_t> order(_sheets.size());
    for (uint32_t i = 0; i < order.size(); ++i) order[i] = i;
    // Sheets under a camera come first, by its depth, and those without one come last, over
    // everything. Then layer and order decide. The index settles ties, since this sort isn't
    // stable. With equal depths, layer 0 with order 5 comes before layer 1 with order 0.
    std::ranges::sort(order, {}, [this](uint32_t i) {
        const Sheet& sheet = _sheets[i];
        const Camera* camera = sheet.root->GetCamera();
        return std::tuple(!camera, camera ? camera->depth : 0, sheet.layer, sheet.order, i);
    });
    // Within a sheet the graphics keep the order of the tree. `_sheets` itself isn't sorted,
    // because each graphic holds an index into it.
    if (order.size() > 1) {
        const std::vector<Seen> inTreeOrder = std::exchange(_seen, {});
        for (const uint32_t sheet : order)
            std::ranges::copy_if(inTreeOrder, std::back_inserter(_seen),
                                 [=](const Seen& seen) { return seen.sheet == sheet; });
    }
    return _seen;
}

// `above` is a copy, so what an object changes in it reaches its children but not its siblings. An
// inactive object, or one without a RectTransform, ends its whole branch.
void Ui::Collect(const SceneObject& object, Above above) {
    if (!object.IsActive()) return;
    const auto* rect = Cast<RectTransform>(&object.GetTransform());
    if (!rect) return;
    glm::mat3 toPixels;
    bool isProjected = false;
    // The matrix is worked out at most once, and only for objects that have a graphic or a mask.
    auto project = [&]() -> const glm::mat3& {
        if (!isProjected) {
            const glm::mat4 matrix = above.worldToPixels * rect->GetMatrix();
            // Points of a rectangle have no depth of their own, so the third column drops out, and
            // the fourth, the translation, takes its place. Of the rows, x, y and w are kept, for
            // Project to divide by the last.
            for (int i = 0; i < 3; ++i) {
                const glm::vec4& column = matrix[i == 2 ? 3 : i];
                toPixels[i] = {column.x, column.y, column.w};
            }
            isProjected = true;
        }
        return toPixels;
    };

    // A group fades the graphics of its own object too, a mask cuts only what lies below.
    bool hasGraphic = false, hasMask = false;
    // All components are looked at before any graphic is added, so a group works on its object's
    // graphics whatever their order.
    for (const auto& component : object.GetComponents()) {
        const Type& type = component->GetType();
        if (!type.IsA(UiComponent::type)) continue;
        if (type.IsA(Canvas::type)) {
            const auto& canvas = static_cast<const Canvas&>(*component);
            // A canvas that is off hides all below it, while other components that are off are
            // merely passed over.
            if (!canvas.IsActiveAndEnabled()) return;
            if (canvas.OverridesSorting()) {
                // A nested canvas with its own place in the order still belongs to the root, and
                // so to the root's camera.
                const Canvas* root = canvas.IsRoot() ? &canvas : _sheets[above.sheet].root;
                _sheets.push_back({root, canvas._layer, canvas._order});
                above.sheet = uint32_t(_sheets.size() - 1);
            }
            above.catches &= canvas.CatchesPointers();
        } else if (component->IsActiveAndEnabled()) {
            hasGraphic |= type.IsA(Graphic::type);
            hasMask |= type.IsA(RectMask::type);
            if (!type.IsA(AlphaGroup::type)) continue;
            const auto& group = static_cast<const AlphaGroup&>(*component);
            // Nested groups multiply: 0.5 within 0.5 gives 0.25. Catching can only be switched off
            // on the way down, not on again.
            above.alpha *= group.GetAlpha();
            above.catches &= group.CatchesPointers();
        }
    }
    // Graphics are added before the children, which therefore lie in front of them, and before the
    // clip is cut by a mask on the same object.
    if (hasGraphic)
        for (const auto& component : object.GetComponents())
            if (component->IsActiveAndEnabled() && component->GetType().IsA(Graphic::type))
                _seen.push_back({static_cast<Graphic*>(component.get()), above.sheet, above.alpha, above.catches,
                                 above.clip, project()});
    if (hasMask) above.clip = above.clip.CutTo(GetPixels(project(), rect->GetRect()));
    for (const auto& child : object.GetChildren()) Collect(*child, above);
}

// ---- drawing

// The pixels along its border may be smoothed, so they don't count.
bool Ui::IsOpaque(const Sprite& sprite) {
    // Reading pixels is slow, so each sprite is examined once and the answer is kept.
    for (const auto& [known, isOpaque] : _opaqueSprites)
        if (known == &sprite) return isOpaque;
    const Texture& texture = *sprite.GetTexture();
    const glm::vec2 size(texture.GetWidth(), texture.GetHeight());
    const glm::ivec2 from = glm::round(sprite.GetUv().min * size), to = glm::round(sprite.GetUv().max * size);
    // A part of 3 by 3 pixels is judged by its middle one, while in a part of 2 by 2 all four
    // count, as nothing would be left without them.
    const int border = std::min(to.x - from.x, to.y - from.y) > 2 ? 1 : 0;
    bool isOpaque = true;
    for (int y = from.y + border; y < to.y - border && isOpaque; ++y)
        for (int x = from.x + border; x < to.x - border; ++x) isOpaque &= texture.GetPixel(x, y).a == 255;
    std::erase_if(_opaqueSprites, [](const auto& known) { return !known.first; });
    _opaqueSprites.emplace_back(&sprite, isOpaque);
    return isOpaque;
}

// The cheap tests come first, and the pixels of the sprite last. Anything that might let the
// background through, such as a material, a partial fill or an alpha below 1, rules the image out.
bool Ui::CoversScreen(const Seen& seen) {
    const auto* image = Cast<Image>(seen.graphic);
    if (!image || seen.alpha * image->GetTint().a * image->GetColor().a < 1) return false;
    const Camera* camera = _sheets[seen.sheet].root->GetCamera();
    if (image->GetMaterial() || image->GetFillAmount() < 1 || (camera && camera->target)) return false;

    // An edge may miss the border of the screen by this much and still cover the centres of the
    // outermost pixels, which lie at 0.5.
    constexpr float Slack = 0.4f;  // pixels
    const Rect screen{glm::vec2(Slack), GetScreenSize(camera) - Slack};
    if (screen.CutTo(seen.clip).CutTo(GetPixels(seen.toPixels, image->GetRect().GetRect())) != screen) return false;

    // An image may be turned, and it may be smaller than its rectangle.
    Rect drawn{Everywhere.max, Everywhere.min};
    for (const UiVertex& vertex : image->GetPicture().GetVertices())
        drawn = {glm::min(drawn.min, vertex.position), glm::max(drawn.max, vertex.position)};
    // The box in pixels isn't enough for a turned image, so the screen is taken back into the
    // image's own plane. An image of 100 by 100, turned by 45 degrees over a screen of that size,
    // has a box about 141 wide and passes the test above; but here the screen needs about 141 and
    // only 100 are drawn.
    const glm::mat3 fromPixels = glm::inverse(seen.toPixels);
    const Rect needed = GetPixels(fromPixels, screen);
    return needed.CutTo(drawn) == needed && (!image->GetSprite() || IsOpaque(*image->GetSprite()));
}

// Searches from the front, so that as much as possible is left undrawn. The pointer leads into
// `_seen` and holds until the list is made again.
const Ui::Seen* Ui::FindCover() {
    const std::vector<Seen>& seen = GetSeen();
    const auto cover = std::find_if(seen.rbegin(), seen.rend(), [this](const Seen& one) { return CoversScreen(one); });
    return cover == seen.rend() ? nullptr : &*cover;
}

void Ui::HideCoveredCameras() {
    const Seen* cover = FindCover();
    if (!cover) return;
    const Camera* camera = _sheets[cover->sheet].root->GetCamera();
    // A cover without a camera lies over all cameras, hence the infinite depth.
    _graphics.HideCamerasBelow(camera ? camera->depth : std::numeric_limits<float>::infinity());
}

bool Ui::IsDrawnBy(const Camera* camera) const {
    return std::ranges::any_of(_sheets, [&](const Sheet& sheet) { return sheet.root->GetCamera() == camera; });
}

void Ui::Draw(const Camera* camera) {
    // This must come before IsDrawnBy, which reads the sheets that GetSeen renews.
    const std::vector<Seen>& seen = GetSeen();
    if (!IsDrawnBy(camera)) return;
    auto batch = std::ranges::find(_batches, camera, &Batch::camera);
    if (batch == _batches.end()) batch = _batches.insert(batch, {camera, std::make_unique<UiBatch>()});
    if (!batch->isFilled) {
        batch->batch->Clear();
        // Covers are measured against the screen, so they don't matter to a camera that draws into
        // a target.
        const Seen* cover = camera && camera->target ? nullptr : FindCover();
        // Starts at the cover itself: if it is the eighth graphic, the first seven are skipped.
        for (const Seen& one : std::span(seen).subspan(cover ? size_t(cover - seen.data()) : 0))
            if (_sheets[one.sheet].root->GetCamera() == camera) Add(one, *batch->batch);
        batch->isFilled = true;
    }
    _graphics.Draw(*batch->batch);
}

void Ui::Add(const Seen& seen, UiBatch& batch) {
    const Color tint = seen.graphic->GetTint();
    const float alpha = seen.alpha * tint.a;
    // Invisible graphics are left out of the batch only; they stay in the list, where they can
    // still catch a finger.
    if (alpha <= 0 || seen.clip.IsEmpty()) return;
    // Texts, outlines and shadows may reach beyond their rectangle, but not far.
    constexpr float Reach = 200;
    const Rect rect = seen.graphic->GetRect().GetRect();
    // The rectangle is widened in its own units and then projected, so the margin scales with the
    // element.
    const Rect reach = GetPixels(seen.toPixels, {rect.min - Reach, rect.max + Reach});
    const Rect screen{{0, 0}, GetScreenSize(_sheets[seen.sheet].root->GetCamera())};
    if (reach.CutTo(seen.clip).CutTo(screen).IsEmpty()) return;

    const glm::mat3& m = seen.toPixels;
    // Without perspective the divisor is the same at each vertex, so it is applied once to the
    // axes and the origin. Otherwise each vertex is projected separately.
    const bool isFlat = m[0].z == 0 && m[1].z == 0;
    const glm::vec2 x = glm::vec2(m[0]) / m[2].z, y = glm::vec2(m[1]) / m[2].z, origin = glm::vec2(m[2]) / m[2].z;
    const bool isTinted = tint.r != 1 || tint.g != 1 || tint.b != 1;
    // The function changes copies of the vertices, so the graphic's picture keeps its own units
    // and colours, and moving or fading doesn't alter it.
    batch.Append(seen.graphic->GetPicture(), {seen.clip.min, seen.clip.max}, [&](UiVertex vertex) {
        vertex.position = isFlat ? x * vertex.position.x + y * vertex.position.y + origin : Project(m, vertex.position);
        // Adding 0.5 rounds to the nearest value: 255 at half alpha becomes 128. Alpha and tint
        // must lie between 0 and 1 for the result to fit a byte.
        vertex.color.a = uint8_t(float(vertex.color.a) * alpha + 0.5f);
        if (isTinted) {
            vertex.color.r = uint8_t(float(vertex.color.r) * tint.r + 0.5f);
            vertex.color.g = uint8_t(float(vertex.color.g) * tint.g + 0.5f);
            vertex.color.b = uint8_t(float(vertex.color.b) * tint.b + 0.5f);
        }
        return vertex;
    });
}

glm::vec2 Ui::GetScreenSize(const Camera* camera) {
    return camera ? camera->GetSize() : glm::vec2(Application::Current().screen.size);
}

// ---- what is where

const IOverlay* Ui::FindOverlayAt(glm::vec2 screenPoint) const {
    for (auto overlay = overlays.rbegin(); overlay != overlays.rend(); ++overlay)
        if ((*overlay)->Covers(screenPoint)) return *overlay;
    return nullptr;
}

std::vector<Ui::Hit> Ui::FindAt(glm::vec2 screenPoint) {
    if (FindOverlayAt(screenPoint)) return {};
    std::vector<Hit> hits;
    const std::vector<Seen>& seen = GetSeen();
    for (auto one = seen.rbegin(); one != seen.rend(); ++one) {
        const Canvas* root = _sheets[one->sheet].root;
        const Camera* camera = root->GetCamera();
        if (!one->catches || !one->graphic->CatchesPointers() || !one->clip.Contains(screenPoint)) continue;
        if (camera && camera->target) continue;  // not on the screen
        // The point is taken back into the plane of the graphic and tested against its true
        // rectangle, so the empty corners around a turned one don't count.
        if (one->graphic->GetRect().GetRect().Contains(Project(glm::inverse(one->toPixels), screenPoint)))
            hits.push_back({one->graphic, root});
    }
    return hits;
}

namespace {

// The nearest enabled component that can take presses decides. If it refuses them, the answer is
// null, and those further up aren't asked.
SceneObject* FindTaker(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->GetParent())
        for (const auto& component : above->GetComponents())
            if (const auto* taker = Cast<ITakesPresses>(component.get()); taker && component->IsActiveAndEnabled())
                return taker->TakesPresses() ? const_cast<SceneObject*>(above) : nullptr;
    return nullptr;
}

}  // namespace

std::optional<ShownElement> Ui::Describe(const SceneObject& object) {
    const auto* rect = Cast<RectTransform>(&object.GetTransform());
    ShownElement element;
    element.path = object.GetPath();
    element.object = &object;
    bool isSeen = false;
    for (const Seen& seen : GetSeen()) {
        const SceneObject& part = seen.graphic->GetObject();
        if (!part.IsBelow(object)) continue;
        const Canvas* root = _sheets[seen.sheet].root;
        const Rect screen{{0, 0}, GetScreenSize(root->GetCamera())};
        // The image's own colour isn't part of this, so one with a transparent colour still
        // counts, unlike one faded out by its group or tint.
        const float alpha = seen.alpha * seen.graphic->GetTint().a;
        const Rect own = GetPixels(seen.toPixels, seen.graphic->GetRect().GetRect()).CutTo(seen.clip).CutTo(screen);
        if (!isSeen) {
            // An invisible image that catches fingers counts: it is how a bare area is made pressable.
            const Rect whole = GetPixels(root->GetToPixels(*rect), rect->GetRect()).CutTo(seen.clip).CutTo(screen);
            if (whole.IsEmpty() || alpha <= 0) continue;
            // The centre of what is visible, not of the whole: a button from 0 to 100 that is cut
            // off at 40 gets 20, where a press can reach it.
            element.position = whole.GetCenter();
            isSeen = true;
        }
        const auto* label = Cast<Label>(seen.graphic);
        if (!label || alpha <= 0 || own.IsEmpty() || label->GetText().empty()) continue;
        if (!element.text.empty()) element.text += ' ';
        element.text += label->GetPlainText();
    }
    if (!isSeen) return std::nullopt;
    // Whatever is topmost at that position would get the press, so an element covered by an
    // unrelated one isn't pressable. The taker may lie inside the object, as a button in a panel,
    // or around it, as the button around a label.
    if (const auto hits = FindAt(element.position); !hits.empty())
        if (const SceneObject* taker = FindTaker(hits[0].graphic->GetObject()))
            element.pressable = taker->IsBelow(object) || object.IsBelow(*taker);
    return element;
}

std::vector<ShownElement> Ui::ListOverlays() const {
    std::vector<ShownElement> list;
    for (auto overlay = overlays.rbegin(); overlay != overlays.rend(); ++overlay)
        std::ranges::move((*overlay)->ListShown(), std::back_inserter(list));
    return list;
}

// Overlays lie in front, so their elements win. Among the others, the first pressable one is
// returned at once, and the first that is merely shown serves if there is none.
std::optional<ShownElement> Ui::FindShown(std::string_view name) {
    for (const ShownElement& element : ListOverlays())
        if (IsNamed(element.path, name)) return element;
    std::optional<ShownElement> first;
    std::vector<const SceneObject*> known;
    for (const Seen& seen : GetSeen())
        for (const SceneObject* object = &seen.graphic->GetObject(); object; object = object->GetParent()) {
            // Comparing the object's own name first avoids building its path when that can't
            // match.
            if (!name.ends_with(object->GetName()) || !IsNamed(object->GetPath(), name)) continue;
            // One object may lie above many graphics, but it is described once.
            if (std::ranges::find(known, object) != known.end() || !Is<RectTransform>(&object->GetTransform()))
                continue;
            known.push_back(object);
            auto element = Describe(*object);
            if (element && element->pressable) return element;
            if (!first) first = std::move(element);
        }
    return first;
}

std::vector<ShownElement> Ui::ListShown() {
    std::vector<ShownElement> list = ListOverlays();
    std::vector<const SceneObject*> known;
    // A copy, because Describe asks for the list again during the loop.
    const std::vector<Seen> seen = GetSeen();
    for (auto one = seen.rbegin(); one != seen.rend(); ++one) {
        // A graphic stands for what takes its presses, so a button with an image and a label gives
        // one entry. A label with no taker, or with one that refuses presses, is listed for its
        // text.
        const SceneObject* object = FindTaker(one->graphic->GetObject());
        if (!object && Is<Label>(one->graphic)) object = &one->graphic->GetObject();
        if (!object || std::ranges::find(known, object) != known.end()) continue;
        known.push_back(object);
        if (auto element = Describe(*object); element && (element->pressable || !element->text.empty()))
            list.push_back(std::move(*element));
    }
    return list;
}

}  // namespace engine
