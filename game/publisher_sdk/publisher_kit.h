#pragma once
// Says when the publisher's kit is ready.
#include <vector>

#include "engine/tasks/task.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {

class PublisherKit : public Object {
    REFLECTED(PublisherKit, Object)
public:
    static PublisherKit& Current();

    PublisherKit();

    bool IsReady() const { return _isReady; }
    void CallWhenReady(KelvaraTessik::InitCallback callback);

    // For tests: it isn't ready before Initialize is called.
    void Delay() { _isReady = false, _isDelayed = true; }
    void Initialize();

private:
    Task<> InitializeLater();

    bool _isReady = false;
    bool _isDelayed = false;
    std::vector<KelvaraTessik::InitCallback> _callbacks;
    Subscription _onKey;
};

}  // namespace game
