#include "game/tokens/token_conditions.h"

#include "engine/base/register.h"
#include "game/shop/offers_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(TokenCondition)
REGISTER(ContainTokenCondition)
REGISTER(RegisterTokenCondition)
REGISTER(UnlockItemCondition)

void TokenCondition::Describe(Fields<TokenCondition>& fields) { fields("_tokenId", &TokenCondition::_tokenId); }

int ContainTokenCondition::ReadValue() const { return GetTokens().GetTokenAmount(TokenId()); }

void ContainTokenCondition::Listen() {
    const auto check = [this](const TokenRef& token, int) {
        if (token == TokenId()) Check();
    };
    Keep(GetTokens().OnTokenRegistered.Subscribe(check));
    Keep(GetTokens().OnTokenUnregistered.Subscribe(check));
}

void RegisterTokenCondition::Listen() {
    Keep(GetTokens().OnTokenRegistered.Subscribe([this](const TokenRef& token, int amount) {
        if (token == TokenId()) Count(amount);
    }));
}

void UnlockItemCondition::Describe(Fields<UnlockItemCondition>& fields) {
    fields("_unlockType", &UnlockItemCondition::_unlockType)("_offerId", &UnlockItemCondition::_offerId);
}

OfferData* UnlockItemCondition::OfferData() const {
    return _offerId.Id() == 0 ? nullptr : _container->Get<OffersManager>().GetOfferData(_offerId);
}

}  // namespace game
