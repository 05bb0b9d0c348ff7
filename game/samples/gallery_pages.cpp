#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/content/template.h"
#include "engine/ui/rect_transform.h"
#include "game/names.h"

namespace game {

// Makes a page of each template in a folder, so that a new page edits no other file.
class GalleryPages : public Component {
    REFLECTED(GalleryPages, Component)
    static void Describe(Fields<GalleryPages>& fields) { FIELDS(_folder, _pages); }

protected:
    void OnCreate() override {
        constexpr glm::vec2 PageSize{1080, 1920};
        for (const Template* original : Content::LoadAll<Template>(_folder)) {
            SceneObject& page = SceneObject::Instantiate(original->GetRoot(), _pages.Get());
            static_cast<RectTransform&>(page.GetTransform()).SetAnchors({0, 1}, {0, 1}).SetSizeDelta(PageSize);
        }
    }

private:
    std::string _folder;
    Ref<SceneObject> _pages;  // the content of the pager
};
REGISTER(GalleryPages)

}  // namespace game
