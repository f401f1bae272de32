#include "level/triggers/LevelEditorBaseTrigger.h"
#include "ai/AIController.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/render/MeshRenderer.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/ToldToLatecomers.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/character/FirstPersonMover.h"
#include <set>

namespace tarnwick
{

namespace
{
void wakeController(AIController* controller, bool goesOnWaiting)
{
    if (!controller)
        return;
    controller->SetEnabled(true);
    if (!goesOnWaiting)
        controller->SetWaitingOnTrigger(false);
}

/// An exception in one receiver does not prevent the others from being called.
void callReceiver(ITriggerActivationReceiver* receiver, const std::string& zoneID)
{
    if (receiver)
        App::Current().Guard("ITriggerActivationReceiver", "ActivateFromTrigger",
                             [&] { receiver->ActivateFromTrigger(zoneID); });
}

std::string nextZoneName(const Component& owner)
{
    const auto nameOf = [](int number)
    {
        static constexpr std::array letters{"A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M", "N", "O",
                                            "P", "Q", "R", "S", "T", "U", "V", "W", "X", "Y", "Z", "Å", "Ä", "Ö"};
        const auto [pass, letter] = std::div(number, static_cast<int>(letters.size()));
        return letters[static_cast<size_t>(letter)] + (pass > 0 ? std::to_string(pass) : "");
    };
    return PlacedIdentity::FreeName(static_cast<const LevelEditorBaseTrigger&>(owner), nameOf);
}
} // namespace

void LevelEditorBaseTrigger::Describe(TypeOf<LevelEditorBaseTrigger>& type)
{
    type.Field("DisplayName", &LevelEditorBaseTrigger::DisplayName).IncludeInLevelEditor();
    type.Field("ZoneID", &LevelEditorBaseTrigger::ZoneID).IncludeInLevelEditor({.IsHiddenField = true});
    type.Field("OnlyTriggerOnce", &LevelEditorBaseTrigger::OnlyTriggerOnce).IncludeInLevelEditor();
    type.Field("EnableAILetterDisplayTemplate", &LevelEditorBaseTrigger::EnableAILetterDisplayTemplate);
}

void LevelEditorBaseTrigger::OnCreated()
{
    Self().SetLayer(App::Current().Layers.Of("IgnoreDuringTwitchSpawnRaycast"));
}

void LevelEditorBaseTrigger::OnStarted()
{
    if (GameModeManager::IsInLevelEditor())
    {
        PlacedIdentity::Take(*this, {"ZoneID", ZoneID}, {"DisplayName", DisplayName}, nextZoneName);
        RefreshName();
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                                                         &LevelEditorBaseTrigger::RefreshName);
    }
    else if (MeshRenderer* look = Find<MeshRenderer>(); look && !LevelEditorScreenshotManager::IsTakingScreenshots())
        look->SetEnabled(false);
    addEventListeners();
}

void LevelEditorBaseTrigger::OnEnabled()
{
    if (HasStarted() && GameModeManager::IsInLevelEditor())
        RefreshName();
}

void LevelEditorBaseTrigger::OnDisabled() { _identity.Hide(); }

void LevelEditorBaseTrigger::addEventListeners()
{
    if (!GameModeManager::IsInLevelEditor())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ConsciousnessTransferStartedForCharacter, this,
                                                         &LevelEditorBaseTrigger::onConsciousnessTransferStarted);
}

// --- In the editor ---

void LevelEditorBaseTrigger::RefreshName()
{
    if (Self().IsActive())
        _identity.Show(*this, EnableAILetterDisplayTemplate, DisplayName);
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->SetDisplayName("[" + DisplayName + "]");
}

// --- Enemies and receivers ---

void LevelEditorBaseTrigger::AddControllerToActivate(AIController& controller)
{
    _bound->Controllers.emplace_back(controller);
}

void LevelEditorBaseTrigger::AddTriggerReceiverToActivate(ITriggerActivationReceiver& receiver)
{
    auto& receivers = _bound->Receivers;
    const auto later = std::ranges::find_if(receivers, [&](const ITriggerActivationReceiver* other)
                                            { return other && CompareTriggersByPriority(receiver, *other) < 0; });
    receivers.emplace(later, receiver);
}

int LevelEditorBaseTrigger::CompareTriggersByPriority(const ITriggerActivationReceiver& a,
                                                      const ITriggerActivationReceiver& b)
{
    return (a.GetTriggerPriority() < b.GetTriggerPriority()) - (a.GetTriggerPriority() > b.GetTriggerPriority());
}

void LevelEditorBaseTrigger::onConsciousnessTransferStarted(FirstPersonMover* target)
{
    // Cleared instead of erased, because an activation may be iterating over the list.
    for (Ref<AIController>& controller : _bound->Controllers)
        if (target && controller && &controller->Self() == &target->Self())
            controller = nullptr;
}

// --- The activation ---

void LevelEditorBaseTrigger::OnEvent(TriggerActivatedEvent& event)
{
    if (event.TriggerZoneID != ZoneID || isOverwhelmed())
        return;
    if (firesOnEveryPeer())
        return activate(Called::FollowingServer);
    _hasTriggered = true;
    activate(Called::All);
}

void LevelEditorBaseTrigger::triggerAllReceiversAndEnemies(bool allowClientActivation)
{
    const bool isServer = TheSession().IsServer();
    if ((!isServer && !allowClientActivation) || isSpent() || isOverwhelmed())
        return;
    if (_isActivating)
        return TheLog().Warning("Trigger zone " + DisplayName +
                                " activates itself through other triggers. This is ignored.");
    if (isServer)
    {
        auto activated = TriggerActivatedEvent::Create(GlobalTargets::AllClients);
        activated->TriggerZoneID = ZoneID;
        activated->Send();
    }
    _hasTriggered = true;
    activate(TheSession().IsClient() ? Called::Others : Called::All);
}

void LevelEditorBaseTrigger::activate(Called which)
{
    // A client does it at once, because the server's next news can follow in the same tick.
    if (OnlyTriggerOnce && !TheSession().IsClient())
    {
        StaticRoutineRunner::StartStaticRoutine(activateOverFrames(_bound, ZoneID, keepsControllers(), which));
        return;
    }
    for (AIController* controller : keepsControllers() ? _bound->Controllers : std::exchange(_bound->Controllers, {}))
        wakeController(controller, keepsControllers());
    _isActivating = true;
    for (ITriggerActivationReceiver* receiver : std::vector(_bound->Receivers))
        call(receiver, ZoneID, which);
    _isActivating = false;
}

void LevelEditorBaseTrigger::call(ITriggerActivationReceiver* receiver, const std::string& zoneID, Called which)
{
    const Component* component = which == Called::All ? nullptr : dynamic_cast<Component*>(receiver);
    if (component && (component->Find<ToldToLatecomers>() != nullptr) != (which == Called::FollowingServer))
        return;
    callReceiver(receiver, zoneID);
}

bool LevelEditorBaseTrigger::isOverwhelmed()
{
    if (std::exchange(_lastFrameActivated, Time().FrameCount) != Time().FrameCount)
        _activationsInFrame = 0;
    return ++_activationsInFrame > MostActivationsInFrame;
}

Routine LevelEditorBaseTrigger::activateOverFrames(std::shared_ptr<Bound> bound, std::string zoneID,
                                                   bool keepControllers, Called which)
{
    // Both lists may grow during the loops: a section that appears adds receivers of its own.
    for (size_t i = 0; i < bound->Controllers.size(); ++i)
    {
        if (bound->Controllers[i])
            co_await EndOfFrame();
        wakeController(bound->Controllers[i], keepControllers);
    }
    if (!keepControllers)
        bound->Controllers.clear();
    for (size_t i = 0; i < bound->Receivers.size(); ++i)
    {
        co_await EndOfFrame();
        call(bound->Receivers[i], zoneID, which);
    }
}

} // namespace tarnwick
