#pragma once
// Says when the publisher's kit is ready, and which store and which adverts stand behind it.
#include <vector>

#include "engine/tasks/task.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {

class IAdverts;
class IStore;

// content/publisher_sdk/kit.json
class PublisherKitConfig : public Asset {
    REFLECTED(PublisherKitConfig, Asset)
    static void Describe(Fields<PublisherKitConfig>& fields);

public:
    const Type* store = nullptr;
    const Type* adverts = nullptr;
};

class PublisherKit : public Object {
    REFLECTED(PublisherKit, Object)
public:
    static PublisherKit& Current();

    // Each is made when it is first needed, unless the container already has one.
    static IStore& GetStore();
    static IAdverts& GetAdverts();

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
