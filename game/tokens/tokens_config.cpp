#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/tokens/tokens_config.h"

namespace game {
REGISTER(Token)
REGISTER(TokensConfig)
REGISTER(TokenAttribute)

void TokensConfig::Describe(Fields<TokensConfig>& fields) {
    fields("_tokensDatabaseKey", &TokensConfig::_tokensDatabaseKey);
    fields("_defaultTokensRegister", &TokensConfig::_defaultTokensRegister);
}

void TokenAttribute::Describe(Fields<TokenAttribute>& fields) { fields("TokenId", &TokenAttribute::_tokenId); }

void TokenAttribute::SetTokenId(const TokenRef& token) {
    if (token == _tokenId) return;
    _tokenId = token;
    OnChanged.Raise(*this);
}

void TokenAttribute::SetInstance(const Attribute& other) {
    if (other.GetType().IsA(GetType())) _tokenId = static_cast<const TokenAttribute&>(other)._tokenId;
}

}  // namespace game
