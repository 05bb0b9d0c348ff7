#pragma once
// The handlers and controllers of units read their stores with these helpers.

#include <stdexcept>
#include <string>

#include "game/core/attributes/attributable.h"
#include "game/core/attributes/tags.h"

namespace game {

// Returns whether an addition or a removal is about this effect.
template <class TEffect>
bool IsEffect(const Type& tag, const Attribute& attribute) {
    return tag.IsA(TypeOf<EffectsTag>()) && attribute.GetClass().IsA(TypeOf<TEffect>());
}

template <class... TEffects>
bool HasAnyEffect(const IAttributable& store) {
    return (store.ContainAttribute<EffectsTag, TEffects>() || ...);
}

// Returns an attribute that the store's template must have, and throws an error with its name when it is missing.
template <class TTag, class TAttr>
TAttr* RequireAttribute(const IAttributable& store) {
    if (TAttr* attribute = store.GetAttribute<TTag, TAttr>()) return attribute;
    throw std::runtime_error(std::string(TypeOf<TAttr>().name) + " is missing in " + std::string(TypeOf<TTag>().name));
}

}  // namespace game
