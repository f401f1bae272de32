/*
 * Calls the ally to this object, lets it wave there below an instruction, and destroys the object
 * when the lesson is over. `OnFrame` polls for two things in turn: the section being shown, which
 * leads to `begin`, and the arrival of the ally. After that, global events decide the end. The
 * handlers that end the lesson ignore events while `_isCalling` is false. `OnDisabled` resets the
 * lesson so that it can begin again, but the listeners stay.
 */
#include "story/Story3_ConsiousnessTransferTutorial.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/sections/SectionMember.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
FirstPersonMover* allyOfPlayer()
{
    // Also null for an ally that is not a `FirstPersonMover`.
    return dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly());
}
} // namespace

void Story3_ConsiousnessTransferTutorial::Describe(TypeOf<Story3_ConsiousnessTransferTutorial>& type)
{
    type.Field("TutorialTextTemplate", &Story3_ConsiousnessTransferTutorial::TutorialTextTemplate);
    type.Method("EndLesson", &Story3_ConsiousnessTransferTutorial::EndLesson).CallFromAnimation();
}

void Story3_ConsiousnessTransferTutorial::begin()
{
    // `OnFrame` returns early in the level editor, so the mark and its collider are switched off
    // only in play.
    if (MeshRenderer* mark = Find<MeshRenderer>())
        mark->SetEnabled(false);
    if (Collider* grip = Find<Collider>())
        grip->SetEnabled(false);
    // Has to come before `_isCalling` is set. If the listeners are left from an earlier start, an
    // event raised by this call would otherwise end the lesson at once.
    AIManager::Instance()->SetPlayerTeamOverrideMoveTarget(&Self());
    _isCalling = true;
    // `std::exchange` returns the old value, so only the first start gets past this line. A second
    // one would add each listener twice.
    if (std::exchange(_haveAddedListeners, true))
        return;
    using T = Story3_ConsiousnessTransferTutorial;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerTeamOverrideMoveTargetSet, this, &T::onPlayerTeamOverrideMoveTargetSet);
    events.AddEventListener(GlobalEvents::ConsciousnessTransferStarted, this, &T::removeText);
    events.AddEventListener(GlobalEvents::ConsciousnessTransferComplete, this, &T::onConsciousnessTransferComplete);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &T::onCharacterKilled);
}

void Story3_ConsiousnessTransferTutorial::OnFrame()
{
    if (GameModeManager::IsInLevelEditor() || _hasOverridenWaveAnimation || Self().IsDoomed())
        return;
    if (!_isCalling)
    {
        // All objects of a level start with it, and sections are hidden only a moment later.
        if (SectionMember* member = Find<SectionMember>(); !member || member->ShouldShowSection())
            begin();
        return;
    }
    // Until the ally has arrived, it could still walk back.
    constexpr float there = 5;
    FirstPersonMover* ally = allyOfPlayer();
    if (!ally || !ally->IsAIEnabled() || !ally->HasCharacterModel() || Distance(ally->Position(), Position()) > there)
        return;
    _hasOverridenWaveAnimation = true;
    ally->GetCharacterModel()->PlayUpper("Waving");
    // Without a UI or a template, the ally still waves, just without a text.
    if (GameUIRoot* panels = GameUIRoot::Instance(); panels && TutorialTextTemplate)
    {
        _tutorialText = App::Current().World.Instantiate(*TutorialTextTemplate, Placement(panels->Self()));
        _tutorialText->MakeFirst();
    }
}

void Story3_ConsiousnessTransferTutorial::EndLesson()
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->ShowTsBtn();
}

void Story3_ConsiousnessTransferTutorial::end()
{
    EndLesson();
    Self().Destroy();
}

void Story3_ConsiousnessTransferTutorial::removeText()
{
    // The member is emptied before the text is destroyed, so a repeated call, such as the one from
    // `OnDestroyed`, finds nothing to do.
    if (const Ref<Object> text = std::exchange(_tutorialText, nullptr))
        text->Destroy();
}

void Story3_ConsiousnessTransferTutorial::onConsciousnessTransferComplete()
{
    if (!_isCalling)
        return;
    // The player should now be in the body that was waving, so this one has to return to idle, not
    // the ally.
    if (const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->GetCharacterModel()->PlayUpper("Waving_ToIdle");
    // Otherwise, the team would still be sent to an object that is about to go.
    AIManager::Instance()->ClearPlayerTeamOverrideMoveTarget();
    end();
}

void Story3_ConsiousnessTransferTutorial::onPlayerTeamOverrideMoveTargetSet()
{
    if (!_isCalling)
        return;
    // The ally has a new target, which must stay, so only its waving is undone here.
    if (FirstPersonMover* ally = allyOfPlayer())
        ally->RestoreUpperAnimationToIdle();
    end();
}

void Story3_ConsiousnessTransferTutorial::onCharacterKilled(Character*)
{
    if (!_isCalling)
        return;
    removeText();
    end();
}

/// The section can be hidden in the middle of the tutorial, so this undoes what the tutorial has changed.
void Story3_ConsiousnessTransferTutorial::OnDisabled()
{
    removeText();
    // With both flags reset, `OnFrame` starts the lesson again when the section comes back.
    _hasOverridenWaveAnimation = _isCalling = false;
    AIManager* manager = AIManager::Instance();
    // A target that somebody else has set in the meantime must not be cleared.
    if (Self().IsDoomed() || !manager || manager->GetPlayerTeamOverrideMoveTarget() != &Self())
        return;
    manager->ClearPlayerTeamOverrideMoveTarget();
    if (FirstPersonMover* ally = allyOfPlayer())
        ally->RestoreUpperAnimationToIdle();
}

void Story3_ConsiousnessTransferTutorial::OnDestroyed() { removeText(); }

} // namespace tarnwick
