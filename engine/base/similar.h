#pragma once
// For messages about names that don't exist:
//
//     "there is no sprite ui/buton_red" + DidYouMean("ui/buton_red", names)      "...; did you mean ui/button_red?"
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Empty when none of the names is near.
std::string DidYouMean(std::string_view name, const std::vector<std::string_view>& names);

}  // namespace engine
