/*
 * Ties the keys of the address file to the members and fetches the asset through Content.
 */
#include "game/services/addresses.h"

#include "engine/base/register.h"
#include "engine/content/content.h"

namespace game {

REGISTER(Addresses)
void Addresses::Describe(Fields<Addresses>& fields) {
    // The keys in the file start with an underscore and the members don't, so each pair is written
    // out. A key changed here must also change in the file.
    fields("_timeServer", &Addresses::timeServer);
    fields("_checkURL", &Addresses::CheckURL);
    fields("_supportRelay", &Addresses::supportRelay);
}

Addresses& Addresses::Get() { return Content::Load<Addresses>("configs/addresses"); }

}  // namespace game
