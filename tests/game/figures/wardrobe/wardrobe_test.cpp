/*
 * Checks what worn items do to a figure: which meshes it shows, which bones they follow, which
 * triangles of the body are hidden and what its stats become. The first fixture starts the whole
 * game and waits for its first scene. Its tests then make figures, equip items through the
 * services or attach them directly, and let frames pass before they look. Hair, rifles and held
 * weapons are also checked for leftovers of an earlier use. The second fixture starts no services
 * and tests the triangle groups on a tiny mesh made by hand.
 */
#include <gmock/gmock.h>

#include "engine/animation/cloth.h"
#include "engine/content/content.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/wardrobe/advanced_bone_stitcher.h"
#include "game/figures/wardrobe/head_attribute_handlers.h"
#include "game/figures/wardrobe/mesh_triangle_groups.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/look_attributes.h"
#include "game/services/factories/factories_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct WardrobeTest : GameTest {
    WardrobeTest() {
        AddAll();
        Start();
        WaitForFirstScene();
    }
    // The game replaces the active scene when it starts, and with it whatever a test has made there.
    void WaitForFirstScene() { Pass(3); }
    void Equip(const Type& slot, const char* item) {
        // The item goes into the inventory before it is worn, and the frames afterwards give
        // existing figures time to change.
        Get<InventoriesManager>().AddItem(UID::Hash(item), 1, {});
        Get<EquipmentsManager>().EquipItem(slot, UID::Hash(item));
        Pass(0.1);
    }
    SceneObject& MakeFigure() {
        SceneObject& figure = SceneObject::Instantiate(Content::Load<SceneObject>("scenes/menu/player"));
        Pass(0.1);
        return figure;
    }
    // A garment for two parts of the body on a skeleton of its own, with a swinging strap that figures lack.
    SceneObject& MakeOverall() {
        SceneObject& overall = SceneObject::Create("Overall");
        // The inner call makes the parent first, so the tree is Overall, Armature, Chest, Strap,
        // Strap end.
        SceneObject& chest = SceneObject::Create("Chest", &SceneObject::Create("Armature", &overall));
        SceneObject& strap = SceneObject::Create("Strap", &chest);
        SceneObject::Create("Strap end", &strap).GetTransform().SetLocalPosition({0.2f, 0, 0});
        // The two names differ in the case of their letters as well as in the part of the body, so
        // a match for the torso must not depend on case.
        for (const char* name : {"Overall TORSO", "Overall legs"}) {
            SceneObject& mesh = SceneObject::Create(name, &overall);
            // Both meshes list the chest as bone 0 and the strap as bone 1, and the stitching test
            // reads them by these indices.
            mesh.AddComponent<SkinnedMeshRenderer>().SetBones({&chest.GetTransform(), &strap.GetTransform()});
            mesh.AddComponent<Cloth>().rootBones = {&strap.GetTransform()};
            // The cloth starts disabled so that the strap keeps its place until a test lets it
            // swing.
            mesh.GetComponent<Cloth>()->SetEnabled(false);
        }
        return overall;
    }
};

TEST_F(WardrobeTest, AGarmentReplacesTheLastOneWithItsHealthAndItsMeshGroups) {
    SceneObject& figure = MakeFigure();
    auto& character = *figure.GetComponent<IAttributable>();
    auto& groups = *figure.GetComponentInChildren<MeshTriangleGroups>();
    const auto getHealth = [](const IAttributable& store) {
        return store.GetValue<CharacteristicsTag, HealthAttribute>();
    };
    const auto getHealthOf = [&](const char* item) {
        return getHealth(*Get<ItemsManager>().GetItemData(UID::Hash(item)));
    };
    // A new figure wears the field jacket, so its health less that of the jacket is the base for
    // both comparisons below.
    const float bare = getHealth(character) - getHealthOf("FieldJacket");
    EXPECT_THAT(groups.GetHiddenGroupNames(), testing::Contains("Hands"));
    EXPECT_FALSE(figure.FindBelow("Plain shirt")->IsActive());

    groups.GetOrCreateGroup("Collar", true).visible = false;  // is seen only with the vest
    Get<ItemsManager>()
        .GetItemData(UID::Hash("PlateVest"))
        ->GetOrAddAttribute<StaticsTag, OverrideMeshGroupIdsAttribute>()
        .SetValue({"Collar"});
    Equip(TypeOf<ChestAttribute>(), "PlateVest");
    EXPECT_FLOAT_EQ(getHealth(character), bare + getHealthOf("PlateVest"));
    // The whole list is compared, so this also shows that the hands, which the jacket hid, are
    // visible again.
    EXPECT_THAT(groups.GetHiddenGroupNames(), ElementsAre("Upper legs", "Lower legs"));
    EXPECT_THAT(groups.GetHiddenOverrideGroupNames(), testing::IsEmpty());
    EXPECT_FALSE(figure.FindBelow("Jacket torso"));

    // An item of 0 empties the slot. The plain shirt must come back, and the collar is hidden
    // again because no garment asks for it.
    character.SetValue<EquipmentsTag, ChestAttribute>(0);
    Pass(0.1);
    EXPECT_THAT(groups.GetHiddenOverrideGroupNames(), ElementsAre("Collar"));
    EXPECT_FLOAT_EQ(getHealth(character), bare);
    EXPECT_FALSE(figure.FindBelow("Shirt and plate torso"));
    EXPECT_TRUE(figure.FindBelow("Plain shirt")->IsActive());
    EXPECT_TRUE(EquipmentReadiness::AreReady());
}

TEST_F(WardrobeTest, OnlyTheMeshesOfTheBodyPartAreStitchedOnAndExtraBonesAreGrafted) {
    SceneObject& figure = MakeFigure();
    // The vest keeps its slot but gets the overall as its model, so the usual way of equipping is
    // tested with bones and meshes that are known.
    Get<ItemsManager>().GetItemData(UID::Hash("PlateVest"))->SetValue<StaticsTag, SceneObjectAttribute>(&MakeOverall());
    Equip(TypeOf<ChestAttribute>(), "PlateVest");

    EXPECT_FALSE(figure.FindBelow("Overall legs"));
    const SceneObject *mesh = figure.FindBelow("Overall TORSO"), *chest = figure.FindBelow("Chest");
    ASSERT_TRUE(mesh && chest->Find("Strap/Strap end"));
    const auto& bones = mesh->GetComponent<SkinnedMeshRenderer>()->GetBones();
    // The chest bone must be replaced by the figure's own. The strap has no counterpart there, so
    // it is expected below that chest, together with its end.
    EXPECT_EQ(bones.at(0).Get(), &chest->GetTransform());
    EXPECT_EQ(bones.at(1).Get(), &chest->Find("Strap")->GetTransform());

    const Transform& end = chest->Find("Strap/Strap end")->GetTransform();
    // The height has to be read while the cloth is still disabled, or the strap may already be
    // moving.
    const float height = end.GetPosition().y;
    mesh->GetComponent<Cloth>()->SetEnabled(true);
    Pass(1);
    EXPECT_LT(end.GetPosition().y, height - 0.05f) << "the strap hangs down";
}

TEST_F(WardrobeTest, TheStitcherKeepsEveryMeshAndRefusesAGarmentWithoutOne) {
    // The hat at the end has no mesh and must cause this error. Without the announcement the
    // logged error would fail the test.
    ExpectError("[BoneStitcher]");
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject::Create("Chest", &figure);
    auto& stitcher = figure.AddComponent<AdvancedBoneStitcher>();
    // Called directly, the stitcher knows no slot, so the torso and the legs are both attached.
    stitcher.AttachEquipment(MakeOverall());
    Pass(0.1);
    EXPECT_TRUE(figure.Find("Overall TORSO") && figure.Find("Overall legs") && figure.Find("Chest/Strap"));
    stitcher.AttachEquipment(SceneObject::Create("Hat"));
    EXPECT_THAT(log, HasSubstr("[BoneStitcher]"));
}

TEST_F(WardrobeTest, HairFromThePoolFollowsTheFigureThatWearsItNow) {
    SceneObject& first = MakeFigure();
    // The first figure is switched off so that its hair can go to the second. When it comes back
    // it needs hair of its own again.
    first.SetActive(false);
    SceneObject& second = MakeFigure();
    first.SetActive(true);
    Pass(0.1);
    for (const SceneObject* figure : {&first, &second}) {
        const HairInstance* hair = figure->GetComponentInChildren<HairAttributeHandler>()->HairObject();
        ASSERT_TRUE(hair);
        EXPECT_EQ(hair->GetObject().GetParent(), figure->FindBelow("Head"));
        const auto& bones = hair->GetObject().GetComponentInChildren<SkinnedMeshRenderer>()->GetBones();
        // Hair whose bones still belonged to its previous wearer would pass the check of the
        // parent but fail here.
        EXPECT_TRUE(bones.at(0)->GetObject().IsBelow(*figure));
    }
}

TEST_F(WardrobeTest, AScopeSurvivesARestartAndSteadiesTheRifleEachTimeItIsTaken) {
    EXPECT_FALSE(MakeFigure().FindBelow("Field scope torso")) << "a new player wears none";
    Equip(TypeOf<ScopeAttribute>(), "FieldScope");
    Restart();
    WaitForFirstScene();

    // The restart replaced the application and its services, so the item is looked up after it.
    const ItemData& scope = *Get<ItemsManager>().GetItemData(UID::Hash("FieldScope"));
    for (int time = 0; time < 2; ++time) {  // the second rifle comes from the pool
        Task<Device*> spawn = Get<FactoriesManager>().GetFactory<DevicesFactory>().SpawnDevice(UID::Hash("Woodpecker"));
        Pass(0.1);
        Device& rifle = *spawn.GetResult();
        EXPECT_TRUE(rifle.GetObject().Find("Field scope torso"));
        EXPECT_FALSE(rifle.GetObject().Find("Own scope")->IsActive());
        // The second round matters most here: a rifle that came back with the bonus still on it
        // would get it twice.
        EXPECT_EQ((rifle.GetValue<CharacteristicsTag, AimStabilityAttribute>()),
                  (scope.GetValue<CharacteristicsTag, AimStabilityAttribute>()));
        rifle.Release();
    }
}

TEST_F(WardrobeTest, AHandNeverShowsTwoWeapons) {
    SceneObject& hand = *MakeFigure().FindBelow("Grip");
    // The first weapon returns at the end, so the hand must also cope with one that it held
    // before.
    for (const char* weapon : {"Kestrel", "Woodpecker", "Kestrel"}) {
        Get<InventoriesManager>().AddItem(UID::Hash(weapon), 1, {});
        Get<EquipmentsManager>().EquipItem(TypeOf<FakeWeaponAttribute>(), UID::Hash(weapon));
        for (int frame = 0; frame < 10; ++frame) {
            // Frames are run one by one, because Pass would skip over a moment in which the old
            // and the new weapon overlap. An empty hand is allowed during the change, but not
            // after the tenth frame.
            application->Frame();
            EXPECT_LE(hand.GetComponentsInChildren<Device>().size(), 1u) << weapon << " after frame " << frame;
        }
        const auto* held = hand.GetComponentInChildren<Device>();
        ASSERT_TRUE(held);
        EXPECT_EQ((held->GetValue<ParametersTag, ItemAttribute>().Id()), UID::Hash(weapon));
    }
}

// The mesh has three triangles, counted across its submeshes: 0 has the corners 0 to 2, 1 has 3 to
// 5, and 2 has 6 to 8. No two share a corner, so a collapsed one is easy to tell in the flattened
// list.
struct MeshTriangleGroupsTest : GameTest {
    MeshTriangleGroupsTest() {
        mesh.Edit().positions.resize(9);
        mesh.Edit().submeshes = {{0, 1, 2}, {3, 4, 5, 6, 7, 8}};
        renderer.SetMesh(&mesh);
    }
    std::vector<uint32_t> GetCorners() const { return MeshTriangleGroups::GetFlattenedTriangles(*renderer.GetMesh()); }

    // The renderer is given the address of this mesh, which holds because TearDown ends the
    // application before the members are destroyed.
    Mesh mesh;
    SceneObject& body = SceneObject::Create("Body");
    SkinnedMeshRenderer& renderer = body.AddComponent<SkinnedMeshRenderer>();
    MeshTriangleGroups& groups = body.AddComponent<MeshTriangleGroups>();
};

TEST_F(MeshTriangleGroupsTest, CollapsesTrianglesThatNoVisibleGroupHas) {
    // Triangle 2 is added twice and must be kept once. Triangle 99 doesn't exist in this mesh and
    // must be ignored when the group is hidden.
    for (const int32_t triangle : {1, 2, 2, 99}) groups.GetOrCreateGroup("Arm", false).Add(triangle);
    groups.GetOrCreateGroup("Wrist", true).Add(2);
    groups.SetGroupVisibility({"Arm"}, false);
    // Triangle 1 collapses onto its first corner and becomes 3, 3, 3. Triangle 2 is in the hidden
    // arm too, but the visible wrist still holds it.
    EXPECT_THAT(GetCorners(), ElementsAre(0, 1, 2, 3, 3, 3, 6, 7, 8));
    groups.SetOverrideGroupVisibility({"Wrist"}, false);
    // Now no visible group holds triangle 2, so it becomes 6, 6, 6. The list keeps its length, and
    // so the places of the other triangles don't shift.
    EXPECT_THAT(GetCorners(), ElementsAre(0, 1, 2, 3, 3, 3, 6, 6, 6));
    groups.RestoreOriginal();
    EXPECT_EQ(GetCorners(), MeshTriangleGroups::GetFlattenedTriangles(mesh));

    const std::string text = groups.ExportGroupsJson();
    EXPECT_EQ(ParseJson(text)["groups"].GetList().at(0)["gizmoColor"]["r"].GetNumber(), 1);
    // The arm was the sole entry here, since override groups such as the wrist are listed apart.
    // The import must bring back its triangles, even 99, and leave the wrist hidden.
    groups.RemoveGroup(groups.Groups().front());
    EXPECT_TRUE(groups.Groups().empty());
    groups.ImportGroupsJson(text);
    EXPECT_THAT(groups.Groups().at(0).triangleIndices, ElementsAre(1, 2, 99));
    EXPECT_THAT(groups.GetHiddenOverrideGroupNames(), ElementsAre("Wrist"));
}

TEST_F(MeshTriangleGroupsTest, ReadsItsSavedTextOnceAndLogsADamagedOne) {
    ExpectError("[MeshTriangleGroups]");
    ReadAuthored(R"({ "_savedGroupsJson": "{\"groups\": [{\"groupName\": \"Arm\", \"triangleIndices\": [0]}]}" })",
                 groups);
    // The arm is known from the saved text alone, so triangle 0 collapses only if that text has
    // been read by now.
    groups.SetGroupVisibility({"Arm"}, false);
    EXPECT_THAT(GetCorners(), ElementsAre(0, 0, 0, 3, 4, 5, 6, 7, 8));

    auto& damaged = SceneObject::Create("Other").AddComponent<MeshTriangleGroups>();
    // A lone brace is broken JSON: it must leave the component without groups and end in a log
    // message, not in an exception.
    ReadAuthored(R"({ "_savedGroupsJson": "{" })", damaged);
    EXPECT_TRUE(damaged.Groups().empty());
    EXPECT_THAT(log, HasSubstr("[MeshTriangleGroups] Не удалось"));
}

}  // namespace
}  // namespace game
