#include "game/wall_meta/wall_feature.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/base/strings.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_types.h"

namespace game {

REGISTER(WallFeatureData)
void WallFeatureData::Describe(Fields<WallFeatureData>& fields) { FIELDS(wallEnabled, json); }

WallFeatureData& WallFeatureData::Current() {
    return Application::Current().container->GetOrRegister<WallFeatureData>();
}

bool WallFeatureData::IsEnabled() {
    const auto* data = Application::Current().container->Find<WallFeatureData>();
    return data && data->wallEnabled;
}

void WallFeatureData::Init() {
    KelvaraTessik::SubscribeOnInitFinishedEvent([](const auto&) { TakeRemoteItem(); });
}

void WallFeatureData::TakeRemoteItem() {
    const auto remote = KelvaraTessik::GetItemOrDefault<WallFeatureData>();
    WallFeatureData& current = Current();
    current.wallEnabled = remote && remote->wallEnabled;
    current.json = remote ? remote->json : "";
    if (!current.wallEnabled) return;
    current.SetValue(true);
    WallFeature::ApplyRemote(current.ReadSettings());
}

WallSettings WallFeatureData::ReadSettings() {
    wallSettings = {};
    if (IsBlank(json)) return WallSettings::Unset();
    try {
        const Json object = ParseJson(json);
        wallSettings = WallSettings::Convert(object.GetMap());
        return WallSettings::OnlyPresent(object.GetMap(), wallSettings);
    } catch (const FormatError&) {
        Log::Exception("while reading the wall's remote settings");
        return WallSettings::Unset();
    }
}

REGISTER(WallFeature)

bool WallFeature::IsEnabled() {
    const int cheat = GetCheat();
    return cheat < 0 ? WallFeatureData::IsEnabled() : cheat == 1;
}

void WallFeature::SetCheat(int value) {
    Application::Current().settingsStore->SetInt(CheatKey, value);
    WallPrefs::Invalidate();
}

int WallFeature::GetCheat() { return WallPrefs::GetInt(CheatKey, -1); }

void WallFeature::ApplyRemote(const WallSettings& settings) {
    Application::Current().container->GetOrRegister<WallFeature>()._lastRemote = settings;
    WallConfig::EnsureApplied();
    WallTypes::ApplyRemote(settings);
    WallTuning::ApplyRemote(settings);
    WallEconomy::ApplyRemote(settings);
}

const WallSettings* WallFeature::LastRemote() {
    const auto* feature = Application::Current().container->Find<WallFeature>();
    return feature && feature->_lastRemote ? &*feature->_lastRemote : nullptr;
}

}  // namespace game
