/*
 * Turns the player's slots into the typed list of the save and back, adding the namespace and
 * module to each class name and cutting them off again.
 */
#include "game/items/equipment/equipments_record.h"

#include "game/core/ids/uid.h"

namespace game {

static const std::string Namespace = "Implementations.Equipments.";
static const std::string Module = ", Parapet";

Json EquipmentsRecord::ToJson() const {
    Json::List values;
    for (const Slot& slot : slots) {
        Json item = Json::Map{{"$type", "UIDRef"}, {"_id", slot.itemId}, {"_name", nullptr}};
        values.emplace_back(Json::Map{{"$type", Namespace + slot.className + Module}, {"_value", std::move(item)}});
    }
    return Json::Map{{"$type", "List<" + Namespace + "EquipmentAttribute>" + Module}, {"$values", std::move(values)}};
}

void EquipmentsRecord::FromJson(const Json& json) {
    slots.clear();
    for (const Json& slot : json["$values"].GetList()) {
        if (slot.IsNull()) continue;
        std::string_view name = slot["$type"].GetText();
        name = name.substr(0, name.find(','));
        // "Implementations.Equipments.FaceAttribute" leaves "FaceAttribute". For a name without a
        // dot, npos + 1 wraps to 0 and nothing is cut.
        name.remove_prefix(name.rfind('.') + 1);
        UID item;
        item.FromJson(slot["_value"]);
        slots.push_back({std::string(name), item.Id()});
    }
}

}  // namespace game
