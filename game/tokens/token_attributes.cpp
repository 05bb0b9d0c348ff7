/*
 * Keeps a token reference in an attribute and announces a change only when SetTokenId brings a
 * different token.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/tokens/token_attributes.h"

namespace game {
REGISTER(TokenAttribute)

void TokenAttribute::Describe(Fields<TokenAttribute>& fields) { fields("TokenId", &TokenAttribute::_tokenId); }

void TokenAttribute::SetTokenId(const TokenRef& tokenId) {
    if (tokenId == _tokenId) return;
    _tokenId = tokenId;
    OnChanged.Raise(*this);
}

void TokenAttribute::SetInstance(const Attribute& other) {
    // An attribute that is not of this object's own type is ignored, which also keeps the cast
    // valid.
    if (other.GetType().IsA(GetType())) _tokenId = static_cast<const TokenAttribute&>(other)._tokenId;
}

}  // namespace game
