#pragma once
// The steps that put the case itself on the screen and open it.
#include "game/screens/cases/case_behaviour.h"
#include "game/services/assets/asset_contract.h"

namespace engine {
class Image;
class ParticleEffect;
class RawImage;
class Sprite;
}  // namespace engine

namespace game {

class AssetsManager;
class BaseDataContainer;
class CaseInstance;
class CasesFactory;
class CasesManager;
class DataManager;
class FactoriesManager;
class ObjectPreviewContainer;

// Shows the background that belongs to the case. A case without one leaves the image as it is.
class SetapBGBehaviour : public CaseBehaviour {
    REFLECTED(SetapBGBehaviour, CaseBehaviour)
    static void Describe(Fields<SetapBGBehaviour>& fields);

    void Finish() override;

    Ref<Image> _cardBG;
    Map<CaseRef, Ref<Sprite>> _cardBGSprite;
};

// Hands the case's definition to a panel, whose views show its name and picture.
class ShowCaseDataBehaviour : public CaseBehaviour {
    REFLECTED(ShowCaseDataBehaviour, CaseBehaviour)
    static void Describe(Fields<ShowCaseDataBehaviour>& fields);

    void Construct(Needs needs) { needs(_casesManager); }
    void Finish() override;

    Ref<BaseDataContainer> _panel;
    const CasesManager* _casesManager = nullptr;
};

// Puts the case's model before a preview camera, and ends while the model is still appearing. The container releases
// itself when the spawn point is deactivated, and the open step releases the model.
class SpawnCaseBehaviour : public CaseBehaviour {
    REFLECTED(SpawnCaseBehaviour, CaseBehaviour)
    static void Describe(Fields<SpawnCaseBehaviour>& fields);

public:
    void Initialize(DataRef data) override;
    Task<> Execute() override;
    // A load that is in progress goes on.
    void Interrupt() override;

private:
    void Construct(Needs needs, FactoriesManager& factories);
    Task<> Run(CancelToken token) override;
    Task<> SpawnModel(ObjectPreviewContainer& container, CancelToken token);
    void CaseSpawnedHandler();

    Ref<Transform> _spawnpoint;
    Ref<RawImage> _renderImage;
    AddressableInstantiateContract<ObjectPreviewContainer> _previewContainerContract;

    bool _isSpawned = false;
    Ref<CaseInstance> _caseInstance;
    Subscription _onCaseSpawned;
    AssetsManager* _assetsManager = nullptr;
    CasesFactory* _casesFactory = nullptr;
};

// What all steps of all openings share. A service holds it, so that it ends with the run of the game.
class CaseOpeningState : public Object {
    REFLECTED(CaseOpeningState, Object)
public:
    bool SkipToAllRewards = false;
};

// Opens the model that is published as "Case Preview", plays effects at the milestones of its clip, and releases it.
class OpenCaseBehaviour : public CaseBehaviour {
    REFLECTED(OpenCaseBehaviour, CaseBehaviour)
    static void Describe(Fields<OpenCaseBehaviour>& fields);

public:
    // The open step sets it for a case whose cards are not shown one by one. ShowSwapRewardsBehaviour clears it.
    static bool& SkipToAllRewards();
    bool ShowsStepByStepRewards() const;

    void Initialize(DataRef data) override;
    Task<> Execute() override;
    void Interrupt() override;

private:
    void Construct(Needs needs);
    Task<> Run(CancelToken token) override;
    // Returns false when there is no model.
    Task<bool> PlayOpening(CancelToken token);
    void FindPreview();
    void HandleCamerasController(CaseInstance* casePreview);
    void SubscribeToPreview();
    // A run that comes to its end calls it. Whatever cuts a run short calls it too, and the run then doesn't: Interrupt,
    // and Initialize for another case.
    void ReleasePreview();

    void CaseOpenedHandler();
    void CaseSpinHandler();
    void CaseStartOpenHandler() { Play(_open, _openLegendary); }
    void CaseStopSpinHandler() { Play(_glow, _glowLegendary); }
    void Play(const Ref<ParticleEffect>& normal, const Ref<ParticleEffect>& legendary) const;

    // Each of these may be none.
    Ref<ParticleEffect> _spin, _spinLegendary, _glow, _glowLegendary, _pulse, _pulseLegendary, _open, _openLegendary;

    const Type* _caseRarity = nullptr;  // the class of the case's RarityAttribute, or none
    bool _isOpened = false;
    bool _isExecuting = false;
    CancelSource _executionCancellation;
    Ref<CaseInstance> _casePreview, _subscribedPreview;
    Subscription _onPreviewPublished;
    Subscriptions _caseEvents;
    DataManager* _dataManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

}  // namespace game
