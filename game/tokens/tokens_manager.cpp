/*
 * Keeps the player's token amounts in one register and queues a save after each change made by
 * RegisterToken or UnregisterToken. Initialize fills it from the saved record or the config's
 * defaults, so it should run before amounts are changed. A purchase can capture the whole register
 * as JSON and restore it.
 */
#include "game/tokens/tokens_manager.h"

#include <optional>

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(TokensManager)

void TokensManager::Initialize() {
    const std::string& key = _tokensConfig->TokensDatabaseKey();
    if (const auto saved = _databaseManager->Find<std::optional<TokensRegister>>(key)) {
        std::optional<TokensRegister>& tokens = *saved;  // none for a record that holds null
        const std::string count = tokens ? std::to_string(tokens->size()) : "";
        Log::Info("Tokens register loaded from database with " + count + " tokens.");
        if (tokens) *_register = std::move(*tokens);
    } else {
        *_register = _tokensConfig->DefaultTokensRegister();
        // The defaults are saved at once, so the next start finds a record and no longer depends
        // on them.
        ProvideTokensRegisterToDatabase();
    }
}

int TokensManager::GetTokenAmount(const TokenRef& token) const {
    const int* amount = _register->Find(token);
    return amount ? *amount : 0;
}

void TokensManager::RegisterToken(const TokenRef& token, int amount) {
    if (!_tokensConfig->ContainToken(token)) return;
    int& held = (*_register)[token];
    // The sum is made in double because two large ints could overflow before ToInteger sees the
    // result.
    held = ToInteger(static_cast<double>(held) + amount);
    ProvideTokensRegisterToDatabase();
    OnTokenRegistered.Raise(token, amount);
}

void TokensManager::UnregisterToken(const TokenRef& token, int amount) {
    int* held = _register->Find(token);
    if (!held || !_tokensConfig->ContainToken(token)) return;
    *held = ToInteger(static_cast<double>(*held) - amount);
    // From 3, taking 2 leaves 1; taking 2 more gives -1 and removes the entry. The pointer must
    // not be used after that.
    if (*held < 1) _register->Remove(token);
    ProvideTokensRegisterToDatabase();
    OnTokenUnregistered.Raise(token, amount);
}

std::string TokensManager::CapturePurchaseState() const { return ToJson(*_register, {TypeTags::None}); }

// The contents are replaced, not the shared object, so holders of the pointer see the restored
// amounts.
void TokensManager::RestorePurchaseState(std::string_view state) { *_register = FromJson<TokensRegister>(state); }

void TokensManager::ProvideTokensRegisterToDatabase() const {
    _databaseManager->ProvideByQueue(_tokensConfig->TokensDatabaseKey(), {_register, TypeTags::None});
}

}  // namespace game
