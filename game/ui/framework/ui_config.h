#pragma once
// Knows which template shows an element of a class. A screen or pooled row registers itself at the root of its template:
//
//     "entry": { "type": "UiEntry", "Class": "GiftScreen", "IsSingleton": true, "Layer": "Popups" },
#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_element.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class UiEntry : public Object {
    REFLECTED(UiEntry, Object)
    static void Describe(Fields<UiEntry>& fields);

public:
    const Type* Class = nullptr;
    bool IsSingleton = false;  // a second show reuses the element that is on the screen

    // Only previews, tests and benchmarks read these (playtest/game/screen_preview.h).
    UiLayers Layer = UiLayers::Popups;  // the layer on which the game usually shows it
    std::string Sample;                 // what it shows there, such as "Kestrel"
};

struct UiElementParameters {
    AddressableInstantiateContract<UiElement> Contract;
    bool IsSingleton = false;
    UiLayers Layer = UiLayers::Popups;
    std::string Sample;

    static void Describe(Fields<UiElementParameters>& fields);
};

class UiConfig : public Asset {
    REFLECTED(UiConfig, Asset)
    static void Describe(Fields<UiConfig>& fields);

public:
    // An unknown class gets parameters without a contract.
    UiElementParameters GetUiElementParameters(const Type& type) const;
    // The first call gathers the entries of the templates. It loads none of the templates.
    const Map<const Type*, UiElementParameters>& GetAll() const;

private:
    void Add(const std::string& templateName, const UiEntry& entry) const;

    std::vector<std::string> _folders;  // of content, in which templates have entries
    mutable Map<const Type*, UiElementParameters> _elementsContracts;
    mutable bool _isGathered = false;
};

}  // namespace game
