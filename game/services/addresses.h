#pragma once
#include <string>

#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

// The addresses that only the publisher knows, from content/configs/addresses.json. While one is empty, the game does
// without that service.
class Addresses : public Asset {
    REFLECTED(Addresses, Asset)
    static void Describe(Fields<Addresses>& fields);

public:
    static Addresses& Get();

    std::string timeServer;    // Any web server that answers a HEAD request with its date.
    std::string CheckURL;      // Any that answers: it tells whether the phone is online.
    std::string supportRelay;  // Takes reports for the chat service, and adds the bot's token and the chat.
};

}  // namespace game
