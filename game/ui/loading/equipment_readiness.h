#pragma once
// Whether figures are dressed: whoever shows a part of their equipment says when it is there.
#include <vector>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

struct IEquipmentReadiness {
    virtual ~IEquipmentReadiness() = default;
    virtual bool IsReady() const = 0;
};

class EquipmentReadiness : public Object {
    REFLECTED(EquipmentReadiness, Object)
public:
    static void Register(IEquipmentReadiness& handler);
    static void Unregister(IEquipmentReadiness& handler);
    static bool HasHandlers() { return !Current()._handlers.empty(); }
    static bool AreReady();  // all of them

private:
    static EquipmentReadiness& Current();
    std::vector<IEquipmentReadiness*> _handlers;
};

}  // namespace game
