/*
 * Supplies the defaults that attribute classes inherit: copying through the reflected type, and
 * equality and hashing by class.
 */
#include "game/core/attributes/attribute.h"

#include "engine/base/register.h"

namespace game {
REGISTER(Attribute)
REGISTER(SignalAttribute)

void Attribute::SetInstance(const Attribute&) {}

std::shared_ptr<Attribute> Attribute::CopyInstance() const {
    std::shared_ptr<Attribute> copy(static_cast<Attribute*>(GetType().create()), Retirer{});
    // The factory made the derived class, so overriding SetInstance is enough for copies to carry
    // values.
    copy->SetInstance(*this);
    return copy;
}

bool Attribute::Equals(const Attribute& other) const { return other.GetType().IsA(GetType()); }

int32_t Attribute::GetHashCode() const { return static_cast<int32_t>(std::hash<std::string_view>()(GetType().name)); }

}  // namespace game
