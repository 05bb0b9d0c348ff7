#pragma once
// Runs a function when its scope ends: by a return, by an exception, or because a waiting coroutine is ended.
//
//     _isBusy = true;
//     const ScopeGuard done([this] { _isBusy = false; });
#include <utility>

namespace engine {

template <class Function>
class ScopeGuard {
public:
    [[nodiscard]] explicit ScopeGuard(Function atEnd) : _atEnd(std::move(atEnd)) {}
    ScopeGuard(const ScopeGuard&) = delete;
    ~ScopeGuard() { _atEnd(); }

private:
    Function _atEnd;
};

}  // namespace engine
