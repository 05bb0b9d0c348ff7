// These components only hold data for a developer who inspects an object. They do nothing in the game.
#include "engine/base/register.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_manager.h"

namespace game {

// The component refers to the drop weights of the cases themselves, so it shows each change at once.
class CasesDropTester : public Component {
    REFLECTED(CasesDropTester, Component)

    void Construct(Needs needs) {
        needs(_casesManager, _itemsManager);
        _dropCandidates = &_casesManager->DropWeights();
        _rarityTypes = {Make<CommonRarityAttribute>(), Make<RareRarityAttribute>(), Make<EpicRarityAttribute>()};
    }

    const Map<int32_t, CaseDropDatas>* _dropCandidates = nullptr;  // by case
    const CasesManager* _casesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    std::vector<std::shared_ptr<RarityAttribute>> _rarityTypes;
};
REGISTER(CasesDropTester)

// An import tool notes here where an object came from.
class Qel3Identity : public Component {
    REFLECTED(Qel3Identity, Component)
    static void Describe(Fields<Qel3Identity>& fields) { FIELDS(ownerAssetId, nodeId, referenceId); }

    std::string ownerAssetId, nodeId, referenceId;
};
REGISTER(Qel3Identity)

// The same tool keeps an imported object's properties here.
class Qel3Properties : public Component {
    REFLECTED(Qel3Properties, Component)
    static void Describe(Fields<Qel3Properties>& fields) { FIELDS(json); }

    std::string json = "{}";
};
REGISTER(Qel3Properties)

}  // namespace game
