/*
 * Loads one crate from temporary JSON files and follows the attributes in its store out to the
 * components that show them. Three handler components stand between the AttributableComponent and
 * the label or mesh renderer. The test changes attributes in the store alone and then reads the
 * label and the renderer, so a value that arrives there has come through a handler.
 */
#include "game/core/attributes/attribute_views.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "tests/temporary_folder.h"

namespace game {

TEST(AttributeViews, ShowWhatTheirStoreHolds) {
    const TemporaryFolder folder;
    const auto write = [&](const char* name, std::string_view text) { ReplaceFile(folder.path / name, text); };
    write("oak.json", R"({ "type": "Material", "shader": "lit" })");
    write("beech.json", R"({ "type": "Material", "shader": "lit" })");
    write("cube.json", R"({ "type": "ShapeMesh", "shapes": [ { "kind": "box" } ] })");
    // Both material slots begin as oak, so a later change of slot 1 can be told from a change of
    // the whole list.
    write("crate.json", R"({ "name": "Crate", "components": [
        { "type": "MeshRenderer", "materials": ["oak", "oak"] },
        { "type": "Label" },
        { "type": "AttributableComponent", "StaticsTag": {
            "NameAttribute": "Crate", "RendererAttribute": "#", "MaterialAttribute": "oak",
            "MeshFilterAttribute": "#", "MeshAttribute": null } },
        { "type": "StringAttributeHandler", "_attributable": "#", "_tag": "StaticsTag", "_text": "#" },
        { "type": "MaterialAttributeHandler", "_attributable": "#", "_tag": "StaticsTag", "_materialIndex": 1 },
        { "type": "MeshAttributeHandler", "_attributable": "#", "_tag": "StaticsTag" } ] })");
    Application application{{.data = {}, .content = folder.path}};
    SceneObject& crate = SceneObject::Instantiate(Content::Load<SceneObject>("crate"));
    auto& store = *crate.GetComponent<AttributableComponent>();
    const auto& renderer = *crate.GetComponent<MeshRenderer>();
    const auto& label = *crate.GetComponent<Label>();
    Material &oak = Content::Load<Material>("oak"), &beech = Content::Load<Material>("beech");
    Mesh& cube = Content::Load<Mesh>("cube");

    EXPECT_EQ(label.GetText(), "Crate");
    // A full cycle off and on comes before the first change, so "Box" reaches the label only if
    // the handler still listens after it.
    crate.SetActive(false);
    crate.SetActive(true);
    auto& name = *store.GetAttribute<StaticsTag, NameAttribute>();
    name.SetValue("Box");
    EXPECT_EQ(label.GetText(), "Box");
    // While the crate is inactive the label keeps "Box"; activation alone must fetch "Chest", as
    // no change follows it.
    crate.SetActive(false);
    name.SetValue("Chest");
    EXPECT_EQ(label.GetText(), "Box");
    crate.SetActive(true);
    EXPECT_EQ(label.GetText(), "Chest");

    // The handler has _materialIndex 1, so slot 0 must keep oak.
    store.GetAttribute<StaticsTag, MaterialAttribute>()->SetValue(&beech);
    EXPECT_EQ(renderer.GetSharedMaterial(0), &oak);
    EXPECT_EQ(renderer.GetSharedMaterial(1), &beech);

    // crate.json gives this attribute as null, so the store already has one under StaticsTag when
    // the second is added.
    auto other = Make<MeshAttribute>();
    other->SetValue(&cube);
    store.AddAttribute<StaticsTag>(other);  // the present one takes its mesh
    EXPECT_EQ(renderer.GetMesh(), &cube);
}

}  // namespace game
