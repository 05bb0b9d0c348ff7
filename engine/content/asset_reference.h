#pragma once
// An AssetReference names an asset without loading it. Content writes its name as for a Ref, and the check finds names
// that lead nowhere.
//
//     AssetReference<SceneObject> _bootstrapScene;        // "_bootstrapScene": "start/bootstrap"
//     SceneObject::Instantiate(_bootstrapScene.Load());
#include "engine/base/json.h"
#include "engine/content/content.h"

namespace engine {

template <class T>
class AssetReference {
public:
    AssetReference() = default;
    explicit AssetReference(std::string name) : _name(std::move(name)) {}

    const std::string& GetName() const { return _name; }  // empty: refers to nothing
    explicit operator bool() const { return !_name.empty(); }
    // Returns the shared asset, and reads its file on the first call.
    T& Load() const { return Content::Load<T>(_name); }

    Json ToJson() const { return _name; }
    void FromJson(const Json& json) {
        _name = json.GetText();
        Content::Expect(_name, *ValueTypeOf<Ref<T>>(), [name = _name] { Content::Load<T>(name); });
    }
    friend bool operator==(const AssetReference&, const AssetReference&) = default;

private:
    std::string _name;
};

}  // namespace engine
