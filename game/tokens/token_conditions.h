#pragma once
// Conditions on what the player has done and reached.
#include "game/config/condition.h"
#include "game/tokens/tokens_config.h"

namespace game {

class OfferData;
class OffersConfig;
class TokensManager;

class TokenCondition : public ValueCondition {
    REFLECTED(TokenCondition, ValueCondition)
    static void Describe(Fields<TokenCondition>& fields);

public:
    const TokenRef& TokenId() const { return _tokenId; }

protected:
    TokensManager& GetTokens() const { return *_tokensManager; }

private:
    void Construct(TokensManager& tokensManager) { _tokensManager = &tokensManager; }

    TokenRef _tokenId;
    TokensManager* _tokensManager = nullptr;
};

// The player holds so many of the token.
class ContainTokenCondition : public TokenCondition {
    REFLECTED(ContainTokenCondition, TokenCondition)
protected:
    int ReadValue() const override;
    void Listen() override;
};

// The token is registered so many times from now on.
class RegisterTokenCondition : public TokenCondition {
    REFLECTED(RegisterTokenCondition, TokenCondition)
protected:
    void Listen() override;
};

// What unlocks a cosmetic item. Once it is unlocked it stays so.
class UnlockItemCondition : public ContainTokenCondition {
    REFLECTED(UnlockItemCondition, ContainTokenCondition)
    static void Describe(Fields<UnlockItemCondition>& fields);

public:
    enum class Unlock { Purchase, WatchADS, GameActions };

    Unlock UnlockType() const { return _unlockType; }
    // The offer that registers the token. It is none for an item that game actions unlock.
    game::OfferData* OfferData() const;

    // Unlocks the item now, whatever tokens the player holds.
    void ForceSatisfy() { ForceComplete(); }

private:
    // The offers are asked for later, because their manager depends on services that start these conditions.
    void Construct(Container& container) { _container = &container; }

    Container* _container = nullptr;
    Unlock _unlockType = Unlock::Purchase;
    UIDRef<OffersConfig> _offerId;
};

}  // namespace game
