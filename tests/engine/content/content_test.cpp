/*
 * Checks how content is read from a folder of JSON files: assets that refer to each other, scene
 * objects built from templates, colours by name, freeing and reading ahead. Tests write files
 * through the fixture, start an Application on that folder and ask Content for objects by path
 * without the extension. Load throws a FormatError for a faulty file, while Check reads all the
 * content and lists its mistakes. The classes at the top provide every kind of reference the files
 * use: to assets, objects, components, interfaces and operations.
 */
#include "engine/content/content.h"

#include <gmock/gmock.h>

#include <fstream>
#include <random>
#include <thread>

#include "engine/application.h"
#include "engine/base/call.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/content/asset_reference.h"
#include "engine/content/palette.h"
#include "engine/content/template.h"
#include "engine/scene/scenes.h"
#include "tests/temporary_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct IBurns {
    virtual ~IBurns() = default;
};

class Wood : public Asset {
    REFLECTED(Wood, Asset)
    static void Describe(Fields<Wood>& fields) {
        fields("weight", &Wood::weight)("like", &Wood::like)("plank", &Wood::plank)("color", &Wood::color);
    }

public:
    float weight = 1;
    Color color;
    // A Ref doesn't own its asset, so two woods can refer to each other.
    Ref<Wood> like;
    Ref<SceneObject> plank;
};

// A plain struct within a list, to show that references are also resolved below the members of a
// component.
struct Nail {
    Ref<SceneObject> in;
    static void Describe(Fields<Nail>& fields) { fields("in", &Nail::in); }
};

// Holds one member for each kind of reference: an asset, a component, an interface, objects within
// a list, and an operation to call.
class Beam : public Component, public IBurns {
    REFLECTED(Beam, Component, IBurns)
    static void Describe(Fields<Beam>& fields) {
        fields("wood", &Beam::wood)("next", &Beam::next)("burns", &Beam::burns)("nails", &Beam::nails);
        fields("width", &Beam::width)("whenBroken", &Beam::whenBroken);
        fields.Call<&Beam::Break>("Break");
    }

public:
    void Break() { width /= 2; }

    Ref<Wood> wood;
    Ref<Beam> next;
    Ref<IBurns> burns;
    std::vector<Nail> nails;
    float width = 0.2f;
    Call whenBroken;
};

class Rafter : public Beam {
    REFLECTED(Rafter, Beam)
};

// Takes longer to read than its part of a frame.
class Trunk : public Wood {
    REFLECTED(Trunk, Wood)
    void AfterRead() { std::this_thread::sleep_for(std::chrono::milliseconds(30)); }
};

class Tree : public Asset {
    REFLECTED(Tree, Asset)
    static void Describe(Fields<Tree>& fields) { fields("wood", &Tree::wood); }

public:
    // Unlike a Ref, this doesn't read the wood along with the tree, but when Load is called on it.
    AssetReference<Wood> wood;
};

REGISTER(Wood)
REGISTER(Beam)
REGISTER(Rafter)
REGISTER(Trunk)
REGISTER(Tree)

class ContentTest : public testing::Test {
protected:
    // The name is the path of the content: "props/wall" is written to props/wall.json in the
    // folder.
    void Write(const std::string& name, const std::string& text) { ReplaceFile(folder / (name + ".json"), text); }
    void Start() { application.emplace(ApplicationSettings{.data = {}, .content = folder}); }
    // Gives the message of the FormatError that loading throws, or "no error" if the content could
    // be read.
    template <class T>
    std::string ErrorOf(const std::string& name) {
        try {
            Content::Load<T>(name);
        } catch (const FormatError& error) {
            return error.what();
        }
        return "no error";
    }

    // The order matters: folder is initialised from temporary, and application, declared last, is
    // destroyed first, while the folder is still there.
    TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.path;
    std::optional<Application> application;
};

TEST_F(ContentTest, SharesAssetsThatReferToEachOther) {
    // The two woods form a circle, so each must be known by its path before its references are
    // followed to the end.
    Write("woods/oak", R"({ "type": "Wood", "weight": 2, "like": "woods/beech", "plank": "props/plank" })");
    Write("woods/beech", R"({ "type": "Wood", "like": "woods/oak" })");
    Write("props/plank", R"({ "name": "Plank" })");
    Start();
    Wood& oak = Content::Load<Wood>("woods/oak");
    EXPECT_EQ(oak.weight, 2);
    EXPECT_EQ(oak.GetPath(), "woods/oak");
    EXPECT_EQ(oak.GetName(), "oak");
    EXPECT_EQ(oak.like->like, &oak);
    EXPECT_EQ(oak.plank, &Content::Load<SceneObject>("props/plank"));
    // Sorted by path, so beech, which is oak.like, comes before oak.
    EXPECT_THAT(Content::LoadAll<Wood>("woods"), ElementsAre(oak.like.Get(), &oak));
    // Content of another class is left out without an error.
    EXPECT_THAT(Content::LoadAll<Wood>("props"), ElementsAre());
}

TEST_F(ContentTest, FreesWhatAFolderAloneNeeds) {
    // The chain runs from mill through door, old and older to woods/oak, and from there back to
    // the sign. Freeing the folder must spare the sign, because an asset outside still refers to
    // it.
    Write("places/mill", R"({ "name": "Mill", "children": [ { "template": "places/mill/door" } ] })");
    Write("places/mill/door", R"({ "components": [ { "type": "Beam", "wood": "places/mill/old" } ] })");
    Write("places/mill/old", R"({ "type": "Wood", "like": "places/mill/older" })");
    Write("places/mill/older", R"({ "type": "Wood", "like": "woods/oak" })");
    Write("places/mill/sign", R"({ "type": "Wood" })");
    Write("woods/oak", R"({ "type": "Wood", "like": "places/mill/sign" })");
    // Begins with the same letters as the folder but isn't in it, so comparing prefixes without
    // the slash would free it wrongly.
    Write("places/millstone", R"({ "type": "Wood" })");
    Start();
    Content::Load<Wood>("places/millstone");
    Content::Load<SceneObject>("places/mill");
    Content::Free("places/mill");
    for (const std::string_view freed : {"", "/door", "/old", "/older"})
        EXPECT_FALSE(Content::IsLoaded("places/mill" + std::string(freed))) << freed;
    for (const std::string_view kept : {"places/mill/sign", "woods/oak", "places/millstone"})
        EXPECT_TRUE(Content::IsLoaded(kept)) << kept;
    // Freed content can be loaded again, together with its template.
    EXPECT_EQ(Content::Load<SceneObject>("places/mill").GetChildren().size(), 1u);
}

TEST_F(ContentTest, NamesColorsOfThePalette) {
    // A colour is given in hex or as a list of components, the fourth being alpha. The wood names
    // "ink" without saying where the palette is.
    Write("colors", R"({ "type": "Palette", "colors": { "ink": "#2b1a35", "haze": [1, 1, 1, 0.5] } })");
    Write("woods/oak", R"({ "type": "Wood", "color": "ink" })");
    Write("woods/fir", R"({ "type": "Wood", "color": "green" })");
    Start();
    EXPECT_EQ(Content::Load<Wood>("woods/oak").color, Color::FromHex("2b1a35"));
    EXPECT_EQ(Palette::Find("haze").a, 0.5f);
    EXPECT_THAT(ErrorOf<Wood>("woods/fir"), HasSubstr("there is no colour green"));
}

TEST_F(ContentTest, MakesTreesFromTemplatesOfTemplates) {
    Write("woods/oak", R"({ "type": "Wood" })");
    // "#Left/End" is looked up from the root of this template, so each copy of the board refers to
    // its own End.
    Write("props/board", R"({
        "name": "Beam", "layer": 6, "position": [0, 1, 2], "rotation": [0, 90, 0],
        "components": [ { "type": "Beam", "wood": "woods/oak", "next": "#Left/End", "width": 0.5 } ],
        "children": [ { "name": "Left", "children": [ { "name": "End", "components": [ { "type": "Beam" } ] } ] } ]
    })");
    // "#" alone is the object this file describes, and a class or an operation can follow the
    // path. Members beside "template" and those in "set" change the copy, not the template. A
    // reference within "set" is looked up from Wall, which writes it: "#Upper" there means the
    // sibling of Lower.
    Write("props/wall", R"({
        "name": "Wall",
        "components": [ { "type": "Beam", "next": "#Upper:Beam", "burns": "#Lower", "nails": [ { "in": "#" } ],
                          "whenBroken": "#Upper:Beam.Break" } ],
        "children": [
            { "template": "props/board", "name": "Upper" },
            { "template": "props/board", "name": "Lower", "active": false,
              "set": { "Left/End:Beam": { "width": 3, "next": "#Upper" }, "Left": { "layer": 2 } },
              "children": [ { "name": "Right" } ] } ]
    })");
    Start();
    // The references checked below must lead into this copy and not to the loaded template.
    SceneObject& wall = SceneObject::Instantiate(Content::Load<SceneObject>("props/wall"));
    const Beam& board = *wall.GetComponent<Beam>();
    SceneObject &upper = *wall.Find("Upper"), &lower = *wall.Find("Lower");
    Beam& upperBoard = *upper.GetComponent<Beam>();

    EXPECT_EQ(board.next, &upperBoard);
    // The reference names only the object Lower; its component is found by the interface. The cast
    // is there because IBurns has another address within the Beam than the Beam itself.
    EXPECT_EQ(board.burns, static_cast<IBurns*>(lower.GetComponent<Beam>()));
    EXPECT_EQ(board.nails.at(0).in, &wall);
    EXPECT_EQ(upperBoard.wood, &Content::Load<Wood>("woods/oak"));
    EXPECT_EQ(upperBoard.next, upper.Find("Left/End")->GetComponent<Beam>());
    EXPECT_EQ(upper.GetLayer(), 6);
    EXPECT_EQ(upper.GetTransform().GetPosition(), glm::vec3(0, 1, 2));
    // Angles are in degrees: 90 around y turns forward to +x. The result isn't exact, hence the
    // tolerance.
    EXPECT_NEAR(upper.GetTransform().GetForward().x, 1, 1e-6f);

    EXPECT_FALSE(lower.IsActiveSelf());
    EXPECT_EQ(lower.Find("Left")->GetLayer(), 2);
    EXPECT_EQ(lower.Find("Left/End")->GetComponent<Beam>()->width, 3);
    // Set from outside, this leaves the board; the End of Upper has no such change.
    EXPECT_EQ(lower.Find("Left/End")->GetComponent<Beam>()->next, &upperBoard);
    EXPECT_NE(lower.Find("Right"), nullptr);

    // Calls Break on the component of Upper, which halves the 0.5 from the template to 0.25.
    board.whenBroken();
    EXPECT_EQ(upperBoard.width, 0.25f);
}

TEST_F(ContentTest, CopiesATemplateWithADerivedClass) {
    // Left lies below Ends, not directly below the root, yet "#Left/End" finds it.
    Write("props/beam", R"({
        "components": [ { "type": "Beam", "width": 0.5, "next": "#Left/End" } ],
        "children": [ { "name": "Ends", "children": [ { "name": "Left", "children": [
            { "name": "End", "components": [ { "type": "Beam", "next": "#" } ] } ] } ] } ]
    })");
    // "as" exchanges the class of the component at the root and keeps its values. The new class
    // must derive directly from the old one, which Trunk doesn't.
    Write("props/rafter", R"({ "template": { "from": "props/beam", "as": "Rafter" } })");
    Write("props/wrong", R"({ "template": { "from": "props/beam", "as": "Trunk" } })");
    Start();
    const SceneObject& root = SceneObject::Instantiate(Content::Load<SceneObject>("props/rafter"));
    const Rafter* rafter = root.GetComponent<Rafter>();
    ASSERT_NE(rafter, nullptr);
    EXPECT_EQ(rafter->width, 0.5f);
    // Goes to End and back by its "#", so references to the exchanged component have to lead to
    // the Rafter.
    EXPECT_EQ(rafter->next->next, rafter);
    // Only the root's component is exchanged; the Beam of End stays as it was.
    EXPECT_FALSE(Is<Rafter>(rafter->next.Get()));
    EXPECT_NE(ErrorOf<SceneObject>("props/wrong").find("directly derives from"), std::string::npos);
}

TEST_F(ContentTest, NamesAllMistakesAtOnce) {
    // A wrong member doesn't stop the reading: the mistakes after it are still found, each at its
    // own place.
    Write("woods/oak", R"({
        "type": "Wood",
        "weight": "heavy",
        "wait": 2,
        "like": "woods/ash"
    })");
    // Woods may refer to each other in a circle, but a template that contains itself could never
    // be finished and is an error.
    Write("props/wall", R"({
        "name": "Wall", "nme": 1,
        "components": [ { "type": "Bean" }, { "type": "Wood" }, { "width": 1 },
                        { "type": "Beam", "next": "#Upper", "burns": "#Lower:Beam", "wood": "props/wall",
                          "whenBroken": "#:Beam.Brake" } ],
        "children": [ { "template": "props/none" }, { "template": "props/wall" }, { "name": "Lower" } ]
    })");
    // The text has 18 characters, so its end is reported as column 19.
    Write("broken", "{ \"type\": \"Wood\", ");
    Start();
    // Files come in the order of their paths. Within the wall, references are named after the
    // children, which must be there before a path such as "#Lower" can be looked up.
    EXPECT_THAT(application->content->Check(),
                ElementsAre("content/broken.json: line 1, column 19: expected a name in quotes, but the file ends here",
                            HasSubstr("props/wall.json: line 2, column 31, at nme: a scene object has no such member"),
                            HasSubstr("components[0].type: there is no class "),
                            HasSubstr("components[1].type: this class is no component"),
                            HasSubstr("components[2].width: expected \"type\" first"),
                            HasSubstr("children[0].template: there is no content \"props/none\""),
                            HasSubstr("children[1].template: props/wall needs itself"),
                            HasSubstr("next of Beam: there is no object Upper below Wall; there are"),
                            HasSubstr("burns of Beam: Lower has no Beam"), HasSubstr("wood of Beam: Wall has no Wood"),
                            HasSubstr("whenBroken of Beam: Beam has no operation Brake"),
                            HasSubstr("woods/oak.json: line 3, column 19, at weight of Wood: expected a number"),
                            HasSubstr("wait of Wood: there is no such member; there are: weight, like"),
                            HasSubstr("like of Wood: there is no content \"woods/ash\"")));
    // Loading after a failed check throws again, so a faulty wood isn't handed out half read.
    EXPECT_THAT(ErrorOf<Wood>("woods/oak"), HasSubstr("at weight"));
    EXPECT_THAT(ErrorOf<Wood>("woods/oak"), HasSubstr("woods/ash"));  // still, the second time
    EXPECT_THAT(ErrorOf<Wood>("woods/elm"), HasSubstr("there is no content \"woods/elm\""));
}

// Whatever has become of a file, its mistakes are named and the others are read.
TEST_F(ContentTest, SurvivesBrokenText) {
    // Valid as it stands, with a comment, a template and several kinds of references for the
    // changes below to hit.
    const std::string wall = R"({ "name": "Wall", "layer": 3, "position": [0, 1, 2], // of wood
        "components": [ { "type": "Beam", "next": "#Upper:Beam", "wood": "woods/oak", "nails": [ { "in": "#" } ],
                          "whenBroken": "#Upper:Beam.Break", "width": 0.5 } ],
        "children": [ { "template": "props/board", "name": "Upper", "set": { "Left:Beam": { "burns": "#" } } },
                      { "transform": "Transform", "name": "Lower", "components": [ { "type": "Beam" } ] } ] })";
    const std::string parts[] = {"{",      "}",          "[",
                                 "]",      "/*",         "\"#\"",
                                 "null",   "-1e30",      "\"type\": \"SceneObject\",",
                                 "\"#:\"", "\"#Upper\"", "\"template\": \"props/board\","};
    Write("woods/oak", R"({ "type": "Wood" })");
    Write("props/board", R"({ "components": [ { "type": "Beam" } ],
                              "children": [ { "name": "Left", "components": [ { "type": "Beam", "next": "#" } ] } ] })");
    Write("props/wall", wall);
    Start();
    std::mt19937 random(7);
    int read = 0;
    for (int round = 0; round < 500; ++round) {
        std::string text = wall;
        // Makes one to three changes. Each erases at most 11 characters, so the text can't get
        // empty.
        for (int change = random() % 3; change >= 0; --change) {
            const size_t place = random() % text.size();
            switch (random() % 3) {
                case 0:
                    text.erase(place, random() % 12);
                    break;
                case 1:
                    text.insert(place, parts[random() % std::size(parts)]);
                    break;
                default:
                    text.insert(place, text.substr(random() % text.size(), random() % 60));
            }
        }
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before it is read.
        std::ofstream(folder / "props/wall.json") << text;
        // A new Content each round, so that nothing read from an earlier text is used again.
        Content content(folder);
        const std::vector<std::string> mistakes = content.Check();
        // Counts the rounds whose text was still free of mistakes.
        read += mistakes.empty();
        // The other files are intact, so a mistake blamed on one of them, or one without a line,
        // is wrong. The text is printed to repeat the case.
        for (const std::string& mistake : mistakes) ASSERT_THAT(mistake, HasSubstr("props/wall.json: line ")) << text;
    }
    EXPECT_GT(read, 0);
}

TEST_F(ContentTest, ReadsAheadWhileFramesGoOn) {
    // Three trunks take 30 ms each after they are read, so the preparation can't fit into one
    // short frame. The elm is reached only through the component of a template.
    Write("woods/oak", R"({ "type": "Trunk", "like": "woods/beech" })");
    Write("woods/beech", R"({ "type": "Trunk", "like": "woods/oak", "plank": "props/board" })");
    Write("props/board", R"({ "name": "Board", "components": [ { "type": "Beam", "wood": "woods/elm" } ] })");
    Write("woods/elm", R"({ "type": "Trunk" })");
    Write("props/wall", R"({ "name": "Wall", "components": [ { "type": "Beam", "wood": "woods/oak" } ],
                             "children": [ { "template": "props/board" }, { "template": "props/board" } ] })");
    application.emplace(ApplicationSettings{.headless = false, .data = {}, .content = folder});
    // Declared before the task, which calls a function that refers to it, so it outlives the task.
    std::vector<float> progress;
    const Task<> ready = Content::Prepare("props/wall", [&](float done) { progress.push_back(done); });
    while (!ready.IsDone()) application->Frame();
    EXPECT_GE(progress.size(), 3u);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    // A finished preparation shows in IsDone; progress doesn't report 1.
    EXPECT_LT(progress.back(), 1);

    std::filesystem::remove_all(folder);  // all has been read
    // The files are gone by now, so this can only come from what was prepared.
    const SceneObject& wall = Content::Load<SceneObject>("props/wall");
    EXPECT_EQ(wall.GetComponent<Beam>()->wood->like->like, wall.GetComponent<Beam>()->wood);
    EXPECT_TRUE(Is<Trunk>(wall.Find("Board")->GetComponent<Beam>()->wood.Get()));
}

TEST_F(ContentTest, ReadsLaterWhatIsReferredToForLater) {
    Write("trees/oak", R"({ "type": "Tree", "wood": "woods/oak" })");
    // The weight is faulty, but that shows only when this wood itself is read.
    Write("woods/oak", R"({ "type": "Wood", "weight": "much" })");
    Write("trees/elm", R"({ "type": "Tree", "wood": "woods/elm" })");
    Write("trees/palm", R"({ "type": "Tree", "wood": "trees/oak" })");
    Start();
    // Loading the tree succeeds despite its faulty wood.
    const AssetReference<Wood>& oak = Content::Load<Tree>("trees/oak").wood;
    EXPECT_THROW(oak.Load(), FormatError);
    // A missing file is found at once, although its content would be read later.
    EXPECT_THAT(ErrorOf<Tree>("trees/elm"), HasSubstr("there is no content \"woods/elm\""));
    // Check reads what the references lead to as well, and so finds the weight. trees/palm names
    // content that exists but is a Tree; this mistake comes last and has no line.
    EXPECT_THAT(application->content->Check(),
                ElementsAre(HasSubstr("elm.json: line 1"), HasSubstr("oak.json: line 1"),
                            "where \"trees/oak\" is needed: expected a Wood, not a Tree"));
}

}  // namespace
}  // namespace engine
