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

ATTRIBUTE(TokenIdAttribute, TokenAttribute)          // of an item: registered when it is granted; of an offer: opens it
ATTRIBUTE(CompleteTokenIdAttribute, TokenAttribute)  // of an offer: registered when its time is over

}  // namespace game
