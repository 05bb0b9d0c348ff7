#pragma once
// An authored tree of scene objects, of which scenes get copies:
//
//     { "name": "Plank", "layer": 6, "position": [0, 1.2, 2],
//       "components": [ { "type": "BoxCollider", "size": [2, 0.2, 0.1] },
//                       { "type": "Plank", "_fallTime": 1.5, "_effect": "#Splinters:ParticleEffect" } ],
//       "children": [ { "template": "effects/wood_dust", "name": "Splinters",
//                       "set": { "Smoke": { "active": false }, "Smoke:ParticleEffect": { "_rate": 20 } } } ] }
//
// "transform": "RectTransform" gives an object another kind of transform; its children have the same kind. The members
// of the transform stand beside the name. "template" comes first: the object begins as a copy of another template, then
// "set" changes members of what is in it and adds components and children to it.
//
// The root may have an "entry": a data object by which a registry finds the template without loading it
// (Content::FindEntries). Copies of the template don't inherit it.
#include "engine/content/asset.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Template : public Asset {
    REFLECTED(Template, Asset)
public:
    SceneObject& GetRoot() const { return *_root; }

private:
    friend class Content;
    friend class ContentReader;
    SceneObject::Owner<SceneObject> _root;
};

}  // namespace engine
