/*
 * Ties conditions to the player's tokens: one reads the amount held, the other counts
 * registrations while it listens. Both subscribe to the manager's events and hand the
 * subscriptions to Keep.
 */
#include "game/tokens/token_conditions.h"

#include "engine/base/register.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(TokenCondition)
REGISTER(ContainTokenCondition)
REGISTER(RegisterTokenCondition)

void TokenCondition::Describe(Fields<TokenCondition>& fields) { fields("_tokenId", &TokenCondition::_tokenId); }

int ContainTokenCondition::ReadValue() const { return GetTokens().GetTokenAmount(TokenId()); }

void ContainTokenCondition::Listen() {
    // The event's amount is only the size of a change, so it is ignored; ReadValue fetches the
    // total.
    const auto check = [this](const TokenRef& token, int) {
        if (token == TokenId()) Check();
    };
    Keep(GetTokens().OnTokenRegistered.Subscribe(check));
    Keep(GetTokens().OnTokenUnregistered.Subscribe(check));
}

void RegisterTokenCondition::Describe(Fields<RegisterTokenCondition>& fields) {
    fields("_otherTokenId", &RegisterTokenCondition::_otherTokenId);
}

void RegisterTokenCondition::Listen() {
    Keep(GetTokens().OnTokenRegistered.Subscribe([this](const TokenRef& token, int amount) {
        // Registering 3 at once counts as 3. If both fields name the same token, it still counts
        // once.
        if (token == TokenId() || token == _otherTokenId) Count(amount);
    }));
}

}  // namespace game
