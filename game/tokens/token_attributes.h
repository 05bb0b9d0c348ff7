#pragma once
// Entries that name a token.
#include "game/core/attributes/attribute.h"
#include "game/tokens/tokens_config.h"

namespace game {

class TokenAttribute : public Attribute {
    REFLECTED(TokenAttribute, Attribute)
    static void Describe(Fields<TokenAttribute>& fields);

public:
    const TokenRef& TokenId() const { return _tokenId; }
    void SetTokenId(const TokenRef& tokenId);  // raises OnChanged when it is another token

    void SetInstance(const Attribute& other) override;  // raises no event
    bool Equals(const Attribute& other) const override { return this == &other; }

private:
    TokenRef _tokenId;
};

// The player gets this token with the item, or when he has bought the offer. Such a token closes the offer of a weapon,
// and lets a quick boost rest longer.
ATTRIBUTE(TokenIdAttribute, TokenAttribute)
// This token says that the offer has been made to the player.
ATTRIBUTE(CompleteTokenIdAttribute, TokenAttribute)

}  // namespace game
