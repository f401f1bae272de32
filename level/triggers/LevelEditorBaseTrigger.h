#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Routine.h"
#include "level/objects/PlacedIdentity.h"
#include "level/triggers/ITriggerActivationReceiver.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class AIController;
class FirstPersonMover;

/// A trigger zone: the wiring of a level. When its condition holds it wakes the enemies that wait for it and calls its
/// receivers. The server decides that, and tells the clients, whose zones of the same id do the same. What the
/// condition is, the kinds that derive from it say.
class LevelEditorBaseTrigger : public GlobalEventListener
{
public:
    /// Before those who bind themselves to it.
    static constexpr int StartStage = 20;

    /// For people: A, B, … and then A1.
    std::string DisplayName;
    /// By which everything else names it.
    std::string ZoneID;
    /// It then takes a frame for each enemy and receiver.
    bool OnlyTriggerOnce = false;
    /// Shows the name in the editor.
    Ref<Object> EnableAILetterDisplayTemplate;

    static void Describe(TypeOf<LevelEditorBaseTrigger>& type);

    void AddControllerToActivate(AIController& controller);
    /// For as long as both are there. Those of equal priority are called in the order in which they came.
    void AddTriggerReceiverToActivate(ITriggerActivationReceiver& receiver);
    /// -1 when `a` is called before `b`, 1 when after it, else 0.
    static int CompareTriggersByPriority(const ITriggerActivationReceiver& a, const ITriggerActivationReceiver& b);
    void RefreshName();

    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(TriggerActivatedEvent& event) override;

protected:
    /// Once, at its start. The bus forgets a listener that is gone.
    virtual void addEventListeners();
    /// The activation. On a client it happens only with `allowClientActivation`.
    virtual void triggerAllReceiversAndEnemies(bool allowClientActivation);
    /// Its enemies go on waiting for it after an activation, and are woken again by the next.
    virtual bool keepsControllers() const { return false; }
    bool isSpent() const { return OnlyTriggerOnce && _hasTriggered; }

private:
    /// More than any level needs. Zones may be wired so that each activation makes two more.
    static constexpr int MostActivationsInFrame = 100;

    /// Shared with an activation that runs over several frames, and may outlast the zone.
    struct Bound
    {
        std::vector<Ref<AIController>> Controllers;
        std::vector<Ref<ITriggerActivationReceiver>> Receivers;
    };

    bool isOverwhelmed();
    static Routine activateOverFrames(std::shared_ptr<Bound> bound, std::string zoneID, bool keepControllers);
    void onConsciousnessTransferStarted(FirstPersonMover* target);

    std::shared_ptr<Bound> _bound = std::make_shared<Bound>();
    PlacedIdentity _identity;
    bool _hasTriggered = false;
    int64_t _lastFrameActivated = -1;
    int _activationsInFrame = 0;
    bool _isActivating = false;
};

} // namespace tarnwick
