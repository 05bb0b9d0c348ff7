#pragma once
// Components that show one attribute of a store: the first of its kind under their tag. Scene objects are assembled from
// them in content. Each looks for its attribute when it is enabled.
#include "game/core/attributes/attribute_handler.h"

namespace engine {
class Label;
}

namespace game {

class AttributeView : public AttributeHandler {
    REFLECTED(AttributeView, AttributeHandler)
    static void Describe(Fields<AttributeView>& fields);

protected:
    // Returns the attribute, or none. One that was found once is kept, even after it has left the store.
    template <class TAttr>
    TAttr* Find() {
        for (const auto& attribute : _found)
            if (auto* found = Cast<TAttr>(attribute.get())) return found;
        if (!_attributable || !_tag) return nullptr;
        const auto present = _attributable->GetAttributes<TAttr>(*_tag);
        if (present.empty()) return nullptr;
        _found.push_back(present.front());
        return present.front().get();
    }
    // Gives each new MeshAttribute to the TRenderer that the TPart names.
    template <class TPart, class TRenderer>
    void PassMeshes();

private:
    const Type* _tag = nullptr;
    AttributeGroup _found;
};

// Derived classes show the number.
class IntAttributeHandler : public AttributeView {
    REFLECTED(IntAttributeHandler, AttributeView)
protected:
    virtual void OnValueChangedHandler(int32_t /*value*/) {}
    void OnEnable() override;
};

// Shows the present text at once, translated when it has a key, and then each new one.
class StringAttributeHandler : public AttributeView {
    REFLECTED(StringAttributeHandler, AttributeView)
    static void Describe(Fields<StringAttributeHandler>& fields);

protected:
    virtual void OnStringAttributeChanged(const std::string& text);
    void OnEnable() override;

private:
    Ref<Label> _text;
};

// Puts a new MaterialAttribute into a slot of the renderer that the store names. One that the renderer doesn't have is
// ignored.
class MaterialAttributeHandler : public AttributeView {
    REFLECTED(MaterialAttributeHandler, AttributeView)
    static void Describe(Fields<MaterialAttributeHandler>& fields);

protected:
    void OnEnable() override;

private:
    int _materialIndex = 0;
};

// Gives a new MeshAttribute to the MeshFilterAttribute of the store.
class MeshAttributeHandler : public AttributeView {
    REFLECTED(MeshAttributeHandler, AttributeView)
protected:
    void OnEnable() override;
};

// The same for its SkinnedMeshRendererAttribute.
class SkinnedMeshAttributeHandler : public AttributeView {
    REFLECTED(SkinnedMeshAttributeHandler, AttributeView)
protected:
    void OnEnable() override;
};

}  // namespace game
