/*
 * Tells callers when the kit is ready, and finds the store and the adverts behind it. The
 * constructor initializes at once in a headless run and otherwise a frame later, unless Delay was
 * called in between. Callbacks that come too early are queued until Initialize runs them; later
 * ones run within CallWhenReady.
 */
#include "game/publisher_sdk/publisher_kit.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/publisher_sdk/adverts.h"
#include "game/publisher_sdk/debug_screen.h"
#include "game/publisher_sdk/store.h"

namespace game {

REGISTER(PublisherKitConfig)
REGISTER(PublisherKit)

void PublisherKitConfig::Describe(Fields<PublisherKitConfig>& fields) { FIELDS(store, adverts); }

template <class Service>
static Service& GetConfigured(const Type* PublisherKitConfig::* choice) {
    Container& container = *Application::Current().container;
    // A service that is already registered wins, and the config isn't even loaded then.
    if (Service* service = container.Find<Service>()) return *service;
    // When the config names no type, nothing is registered here, and the outcome is left to Get.
    if (const Type* type = Content::Load<PublisherKitConfig>("publisher_sdk/kit").*choice) container.Register(*type);
    return container.Get<Service>();
}

IStore& PublisherKit::GetStore() { return GetConfigured<IStore>(&PublisherKitConfig::store); }
IAdverts& PublisherKit::GetAdverts() { return GetConfigured<IAdverts>(&PublisherKitConfig::adverts); }

PublisherKit& PublisherKit::Current() { return Application::Current().container->GetOrRegister<PublisherKit>(); }

PublisherKit::PublisherKit() {
#ifndef NDEBUG
    _onKey = Application::Current().input->OnKey.Subscribe([](const KeySample& sample) {
        if (sample.down && sample.key == Key::F1) Screen::Open();
    });
#endif
    if (Application::Current().settings.headless)
        Initialize();
    else
        InitializeLater().Forget();
}

Task<> PublisherKit::InitializeLater() {
    co_await NextFrame();
    // Delay may have been called during the frame of waiting; then somebody else has to call
    // Initialize.
    if (!_isDelayed) Initialize();
}

void PublisherKit::Initialize() {
    // Set before the callbacks run, so that one which calls CallWhenReady again is answered at
    // once and not queued.
    _isReady = true;
    Log::Info("KelvaraTessik/Init: ready");
    // The list is moved out first, so no callback can change the vector that is being walked, and
    // a second Initialize doesn't run the same ones again. One that throws is logged, and the rest
    // still run.
    for (const auto& callback : std::exchange(_callbacks, {})) try {
            callback({});
        } catch (...) {
            Log::Exception("KelvaraTessik/Init: a callback failed");
        }
}

void PublisherKit::CallWhenReady(KelvaraTessik::InitCallback callback) {
    if (_isReady)
        callback({});
    else
        _callbacks.push_back(std::move(callback));
}

}  // namespace game
