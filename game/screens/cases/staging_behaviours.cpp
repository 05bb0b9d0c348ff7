/*
 * Stages the opening of a case as steps that share a base class and read the case's id from
 * _caseRewardData. Two steps fill in the background and a panel, one loads the model with its
 * preview container, and one plays the opening and gives the model back. The last two meet only in
 * the data manager, where the open step looks the model up by a fixed id. Loads take no cancel
 * token, so a run that was given up releases what still arrives for it.
 */
#include "game/screens/cases/staging_behaviours.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/particles/particle_effect.h"
#include "engine/ui/image.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/cases/cases_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/ui/framework/data_view.h"
#include "game/ui/previews/object_preview_container.h"

namespace game {
namespace {

// The id must be the one under which the model is published, or FindPreview finds nothing.
constexpr const char* CasePreviewId = "Case Preview";
// Run waits this long after CaseSpawn and then counts the model as spawned, whether or not it has
// reported OnCaseSpawned.
constexpr double SpawnSeconds = 0.1;
constexpr double SecondsBeforeOpening = 0.3;
constexpr double OpeningTimeout = 10;  // seconds; after that the rewards are shown without the case's report

}  // namespace

// ---- SetapBGBehaviour

REGISTER(SetapBGBehaviour)
void SetapBGBehaviour::Describe(Fields<SetapBGBehaviour>& fields) { FIELDS(_cardBG, _cardBGSprite); }

void SetapBGBehaviour::Finish() {
    if (const Ref<Sprite>* sprite = _cardBGSprite.Find(CaseRef(_caseRewardData.CaseId)))
        _cardBG->SetSprite(sprite->Get());
}

// ---- ShowCaseDataBehaviour

REGISTER(ShowCaseDataBehaviour)
void ShowCaseDataBehaviour::Describe(Fields<ShowCaseDataBehaviour>& fields) { FIELDS(_panel); }

void ShowCaseDataBehaviour::Finish() { _panel->Initialize(_casesManager->GetCaseData(_caseRewardData.CaseId)); }

// ---- SpawnCaseBehaviour

REGISTER(SpawnCaseBehaviour)
void SpawnCaseBehaviour::Describe(Fields<SpawnCaseBehaviour>& fields) {
    FIELDS(_spawnpoint, _renderImage, _previewContainerContract);
}

void SpawnCaseBehaviour::Construct(Needs needs, FactoriesManager& factories) {
    needs(_assetsManager);
    _casesFactory = &factories.GetFactory<CasesFactory>();
}

void SpawnCaseBehaviour::Initialize(DataRef data) {
    // A run that is given up here never reaches the open step, which would have released the model.
    if (!_isExecuted && _caseInstance) _caseInstance->Release();
    _caseInstance = nullptr;
    _onCaseSpawned = {};
    _isSpawned = false;
    CaseBehaviour::Initialize(std::move(data));
}

Task<> SpawnCaseBehaviour::Execute() {
    Log::Info(Format("Try to execute SpawnCaseBehaviour {0} {1}", _isExecuted, _isSpawned));
    return CaseBehaviour::Execute();
}

// The token is cancelled only when the step is initialized for another run.
Task<> SpawnCaseBehaviour::Run(CancelToken token) {
    _isSpawned = false;
    ObjectPreviewContainer* const container = co_await _assetsManager->GetAsset(_previewContainerContract);
    // The run may have been given up during the load, and then nothing else would use this
    // container.
    if (token.IsCancelled()) co_return container->Release();
    container->GetObject().SetParent(&_spawnpoint->GetObject(), Keep::Local);

    co_await SpawnModel(*container, token);
    _renderImage->SetTexture(container->PreviewTexture());
    if (!_caseInstance) co_return Log::Warning("SpawnCaseBehaviour has no model for the case.");

    // Subscribing comes before CaseSpawn, so that a report raised within that call isn't missed.
    _onCaseSpawned = _caseInstance->OnCaseSpawned.Subscribe([this] { CaseSpawnedHandler(); });
    _caseInstance->CaseSpawn();
    co_await Seconds(SpawnSeconds, token);
    _onCaseSpawned = {};
    _isExecuted = _isSpawned = true;
    Log::Info(Format("Succesfull executed SpawnCaseBehaviour {0}", _caseInstance->IsCaseSpawned));
}

Task<> SpawnCaseBehaviour::SpawnModel(ObjectPreviewContainer& container, CancelToken token) {
    CaseInstance* const model = co_await _casesFactory->Get(_caseRewardData.CaseId);
    // A late model must be released here, because Initialize has already run and didn't see it.
    // Check then has to leave the coroutine before the assignment, or _caseInstance would hold a
    // released model.
    if (model && token.IsCancelled()) model->Release();
    token.Check();
    _caseInstance = model;
    if (!model) co_return;
    model->GetObject().SetParent(&_spawnpoint->GetObject(), Keep::Local);
    // The model and the container are siblings under _spawnpoint, so the model has to take its
    // pose from the container's own spawn point.
    model->GetTransform().SetRotation(container.SpawnPoint().GetRotation());
    model->GetTransform().SetPosition(container.SpawnPoint().GetPosition());
}

// Both the model's report and Interrupt come here, and _isSpawned lets only the first through.
void SpawnCaseBehaviour::CaseSpawnedHandler() {
    if (_isSpawned) return;
    _isSpawned = true;
    _onCaseSpawned = {};
}

void SpawnCaseBehaviour::Interrupt() {
    if (_isExecuted) return;
    if (_caseInstance) CaseSpawnedHandler();
    _isExecuted = true;
}

// ---- OpenCaseBehaviour

REGISTER(CaseOpeningState)

REGISTER(OpenCaseBehaviour)
void OpenCaseBehaviour::Describe(Fields<OpenCaseBehaviour>& fields) {
    FIELDS(_spin, _spinLegendary, _glow, _glowLegendary, _pulse, _pulseLegendary, _open, _openLegendary);
}

void OpenCaseBehaviour::Construct(Needs needs) {
    needs(_dataManager, _casesManager);
    FindPreview();
    _isOpened = false;
}

bool& OpenCaseBehaviour::SkipToAllRewards() {
    return Application::Current().container->Get<CaseOpeningState>().SkipToAllRewards;
}

bool OpenCaseBehaviour::ShowsStepByStepRewards() const {
    return _caseRarity &&
           (_caseRarity->IsA(TypeOf<RareRarityAttribute>()) || _caseRarity->IsA(TypeOf<EpicRarityAttribute>()) ||
            _caseRarity->IsA(TypeOf<LegendaryRarityAttribute>()));
}

void OpenCaseBehaviour::Initialize(DataRef data) {
    if (_isExecuting) ReleasePreview();  // The run that is given up here must not release the next case's model.
    CaseBehaviour::Initialize(data);
    _isOpened = false;
    // Other kinds of data leave _caseRarity as it was.
    if (!data.As<CaseRewardStatus>()) return;
    const CaseData* definition = _casesManager->GetCaseData(_caseRewardData.CaseId);
    const auto* rarity = definition ? definition->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    _caseRarity = rarity ? &rarity->GetType() : nullptr;
}

Task<> OpenCaseBehaviour::Execute() {
    Log::Info(Format("Try to execute OpenCaseBehaviour {0} {1}", _isExecuted, _isOpened));
    // A second call during a run gets an empty task instead of a second run over the same model.
    if (_isExecuting) return {};
    return CaseBehaviour::Execute();
}

Task<> OpenCaseBehaviour::Run(CancelToken token) {
    _isExecuting = true;
    // The new source is tied to the step's token, so the run ends when either is cancelled.
    // Interrupt cancels only this source.
    _executionCancellation = CancelSource(token);
    const CancelToken execution = _executionCancellation.GetToken();
    // This is written for every run, so that the value of an earlier case doesn't carry over: a
    // legendary case gives false, a case without a rarity gives true.
    SkipToAllRewards() = !ShowsStepByStepRewards();
    try {
        // The guard acts on every way out of this block, also without a model or when a wait
        // throws, and it does so before the catch below.
        const ScopeGuard cleanUp([&] {
            if (!execution.IsCancelled()) ReleasePreview();  // Whoever cancels the run has released it already.
            _isExecuting = false;
        });
        if (!co_await PlayOpening(execution)) co_return;
    } catch (const Cancelled&) {
        // A run that was cut short ends like a finished one. A Cancelled from elsewhere goes on to
        // the caller.
        if (!execution.IsCancelled()) throw;
    }
    Log::Info("OpenCaseBehaviour _casePreview turn off");
}

Task<bool> OpenCaseBehaviour::PlayOpening(CancelToken token) {
    co_await Seconds(SecondsBeforeOpening, token);
    FindPreview();
    // The registry still knows the model of an earlier case while that waits in its pool.
    if (!_casePreview || _casePreview->isPooled) {
        Log::Warning("OpenCaseBehaviour has no case preview; skipping the opening animation.");
        co_return false;
    }
    // The subscriptions and the cleared flag must precede CaseOpen, since a report raised within
    // that call would otherwise be lost.
    SubscribeToPreview();
    _isOpened = false;
    _casePreview->CaseOpen();

    const double deadline = Clock::Current().GetTime() + OpeningTimeout;
    const auto isOver = [this] { return _isOpened || !_subscribedPreview; };
    // ReleasePreview clears _subscribedPreview, which ends the wait as well. If the clock stands
    // at 50 here, the wait is over at 60 at the latest, and the opening still counts as played.
    co_await Until([&] { return isOver() || Clock::Current().GetTime() >= deadline; }, token);
    if (!isOver()) Log::Warning("OpenCaseBehaviour gave up waiting for the case to open.");
    co_return true;
}

void OpenCaseBehaviour::Interrupt() {
    if (_isExecuted && !_isExecuting) return;
    Log::Info(Format("Interrupt OpenCaseBehaviour {0} {1}", _isExecuted, _isOpened));
    _executionCancellation.Cancel();
    _isOpened = _isExecuted = true;
    ReleasePreview();
}

void OpenCaseBehaviour::FindPreview() {
    _casePreview = _dataManager->GetData<CaseInstance>(
        CasePreviewId, [this](CaseInstance* casePreview) { HandleCamerasController(casePreview); },
        _onPreviewPublished);
}

// _subscribedPreview stays as it is, so a model that is published during a run doesn't change
// which one that run releases.
void OpenCaseBehaviour::HandleCamerasController(CaseInstance* casePreview) { _casePreview = casePreview; }

void OpenCaseBehaviour::SubscribeToPreview() {
    _subscribedPreview = _casePreview;
    _caseEvents.Add(_casePreview->OnCaseOpened.Subscribe([this] { CaseOpenedHandler(); }));
    _caseEvents.Add(_casePreview->OnCaseSpin.Subscribe([this] { CaseSpinHandler(); }));
    _caseEvents.Add(_casePreview->OnCaseStartOpen.Subscribe([this] { CaseStartOpenHandler(); }));
    _caseEvents.Add(_casePreview->OnCaseStopSpin.Subscribe([this] { CaseStopSpinHandler(); }));
}

void OpenCaseBehaviour::ReleasePreview() {
    // The model that was opened takes precedence over a newer one in _casePreview, which is kept
    // for the next run. The fields let go of the model before Release, so that a further call
    // doesn't release it twice.
    const Ref<CaseInstance> preview = _subscribedPreview ? _subscribedPreview : _casePreview;
    _caseEvents.Unsubscribe();
    _subscribedPreview = nullptr;
    if (_casePreview == preview) _casePreview = nullptr;
    if (preview) preview->Release();
}

// Ends the wait in PlayOpening and silences the effects, but leaves _subscribedPreview for
// ReleasePreview.
void OpenCaseBehaviour::CaseOpenedHandler() {
    if (_isOpened) return;
    _isOpened = true;
    _caseEvents.Unsubscribe();
}

void OpenCaseBehaviour::CaseSpinHandler() {
    Play(_pulse, _pulseLegendary);
    Play(_spin, _spinLegendary);
}

void OpenCaseBehaviour::Play(const Ref<ParticleEffect>& normal, const Ref<ParticleEffect>& legendary) const {
    // A legendary case without a legendary effect plays nothing. It doesn't fall back on the
    // normal one.
    const bool isLegendary = _caseRarity && _caseRarity->IsA(TypeOf<LegendaryRarityAttribute>());
    if (const auto& effect = isLegendary ? legendary : normal) effect->Play();
}

}  // namespace game
