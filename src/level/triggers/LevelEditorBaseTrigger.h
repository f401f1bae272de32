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

/// Base of trigger zones, which connect the objects of a level. When its condition is met, a zone wakes the enemies
/// that wait for it and calls its receivers. The server decides this and tells the clients, whose zones with the same
/// id then do the same. Derived classes define the condition.
///
/// Some kinds also fire on clients by themselves, which can be much later than on the server. Such a zone leaves
/// everything alone in which clients follow the server (ToldToLatecomers), so that only music, speech and effects
/// remain.
class LevelEditorBaseTrigger : public GlobalEventListener
{
public:
    /// Starts before the objects that register with it.
    static constexpr int StartStage = 20;

    /// The name that people see: A, B, … and then A1.
    std::string DisplayName;
    /// All other objects refer to the zone by this id.
    std::string ZoneID;
    /// In this case, an activation takes one frame per enemy and receiver, except on clients.
    bool OnlyTriggerOnce = false;
    /// Shows the name in the editor.
    Ref<Object> EnableAILetterDisplayTemplate;

    static void Describe(TypeOf<LevelEditorBaseTrigger>& type);

    void AddControllerToActivate(AIController& controller);
    /// Remains in effect while both exist. Receivers of equal priority are called in the order in which they were
    /// added.
    void AddTriggerReceiverToActivate(ITriggerActivationReceiver& receiver);
    /// Returns -1 if `a` is called before `b`, 1 if it is called after `b`, otherwise 0.
    static int CompareTriggersByPriority(const ITriggerActivationReceiver& a, const ITriggerActivationReceiver& b);
    void RefreshName();

    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(TriggerActivatedEvent& event) override;

protected:
    /// Called once, at the start. The event bus drops listeners that have been destroyed.
    virtual void addEventListeners();
    /// Activates the zone. Does nothing on a client unless `allowClientActivation` is set.
    virtual void triggerAllReceiversAndEnemies(bool allowClientActivation);
    /// True if clients do not wait for the server, and always fire it by themselves as well.
    virtual bool firesOnEveryPeer() const { return false; }
    /// True if its enemies keep waiting for the zone after an activation, and are woken again by the next one.
    virtual bool keepsControllers() const { return false; }
    bool isSpent() const { return OnlyTriggerOnce && _hasTriggered; }

private:
    /// More than any level needs. Zones can be connected so that every activation causes two more.
    static constexpr int MostActivationsInFrame = 100;

    /// Shared with an activation that runs over several frames and may outlive the zone.
    struct Bound
    {
        std::vector<Ref<AIController>> Controllers;
        std::vector<Ref<ITriggerActivationReceiver>> Receivers;
    };

    /// Which of its receivers are called.
    enum class Called : uint8_t
    {
        All,
        FollowingServer,
        Others
    };

    bool isOverwhelmed();
    void activate(Called which);
    static Routine activateOverFrames(std::shared_ptr<Bound> bound, std::string zoneID, bool keepControllers,
                                      Called which);
    static void call(ITriggerActivationReceiver* receiver, const std::string& zoneID, Called which);
    void onConsciousnessTransferStarted(FirstPersonMover* target);

    std::shared_ptr<Bound> _bound = std::make_shared<Bound>();
    PlacedIdentity _identity;
    bool _hasTriggered = false;
    int64_t _lastFrameActivated = -1;
    int _activationsInFrame = 0;
    bool _isActivating = false;
};

} // namespace tarnwick
