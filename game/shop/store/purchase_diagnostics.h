#pragma once
#include <string>
#include <string_view>

namespace game {

// One line about a purchase of real money, in the form that support searches for. `more` begins with "; ".
std::string DescribePurchase(std::string_view path, std::string_view productId, std::string_view transactionId,
                             bool isRewarded, std::string_view more = "");

}  // namespace game
