#pragma once
// Copies trees of scene objects by the field descriptions of their classes. References inside the copied trees lead to
// the copies, data objects are copied (once, also when several fields share one), assets and everything else are
// shared.
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/fields.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Cloner {
public:
    // The copies belong to nobody yet and are inactive. Trees copied in one call may refer to each other.
    static std::vector<SceneObject::Owner<SceneObject>> Clone(const std::vector<const SceneObject*>& originals);
    // The same for one tree. The root's component of the class that `derived` directly derives from becomes a `derived`.
    static SceneObject::Owner<SceneObject> CloneAs(const SceneObject& original, const Type& derived);
    // A data object with all its described fields.
    static std::shared_ptr<Object> CloneData(const Object& original);

private:
    Cloner() = default;
    ~Cloner();

    SceneObject::Owner<SceneObject> MakeTree(const SceneObject& original, const Type* derived = nullptr);
    void Pair(const Object& original, Object& copy);
    void CopyFields(const Object& from, Object& to);
    void CopyValue(const ValueType& type, const void* from, void* to);
    std::shared_ptr<Object> CopyData(const Object& original);

    std::vector<std::pair<const Object*, Object*>> _pairs;  // parents first
    std::vector<Anchor*> _anchors;                          // of originals that somebody refers to
    std::vector<std::pair<const Object*, std::shared_ptr<Object>>> _data;
};

}  // namespace engine
