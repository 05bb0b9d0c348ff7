/*
 * Ends the wait for an answer that doesn't come. It looks once in each frame and sets the answer
 * to false when the player has been back in the game for ten seconds with no window open. Events
 * of focus and pause start that count or clear it.
 */
#include "game/publisher_sdk/unanswered.h"

#include <optional>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/tasks/waits.h"

namespace game {

Task<> GiveUpUnanswered(Completion<bool> answer, std::function<bool()> isWindowOpen) {
    constexpr double Patience = 10;  // seconds
    Application& application = Application::Current();
    const Clock& clock = *application.clock;
    std::optional<double> since;  // None while the player hasn't left the game or is still away.
    const auto setIsBack = [&](bool isBack) { since = isBack ? std::optional(clock.GetRealTime()) : std::nullopt; };
    const Subscription onFocus = application.OnFocus.Subscribe(setIsBack);
    const Subscription onPause = application.OnPause.Subscribe([&](bool isPaused) { setIsBack(!isPaused); });

    while (!answer.IsDone()) {
        // An open window starts the count anew in each frame, so the patience runs from its
        // closing: back at second 100, window closed at 130, given up at about 140.
        if (since && isWindowOpen()) setIsBack(true);
        if (since && clock.GetRealTime() - *since >= Patience) {
            Log::Warning("KelvaraTessik/ an advert or the store gave no answer, and the game goes on without it");
            answer.Set(false);
            co_return;
        }
        co_await NextFrame();
    }
}

}  // namespace game
