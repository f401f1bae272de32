/*
 * Lends a robot the animator controllers of the construction machinery and gives control back
 * afterwards. OverrideAnimationControllers must come first, because it stores the robot and model
 * that the other methods work on; without them, these do nothing to the robot. Legs and upper body
 * are restored separately, so each can end at its own time.
 */
#include "story/ConstructionProps.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/RepairIncinerator.h"

namespace tarnwick
{

void ConstructionProps::Describe(TypeOf<ConstructionProps>& type)
{
    type.Field("UpperConstructionController", &ConstructionProps::UpperConstructionController);
    type.Field("LowerConstructionController", &ConstructionProps::LowerConstructionController);
    type.Field("ConstructionAnimationName", &ConstructionProps::ConstructionAnimationName);
    type.Field("Incinerators", &ConstructionProps::Incinerators);
    type.Field("TransformsToUnparentForIncineration", &ConstructionProps::TransformsToUnparentForIncineration);
    type.Method("PlaySound", &ConstructionProps::PlaySound).ClipsMayCall();
}

void ConstructionProps::PlaySound(const std::string& sound) { AudioManager::Instance()->PlayOn(sound, Self()); }

void ConstructionProps::OverrideAnimationControllers(FirstPersonMover& firstPersonMover)
{
    _player = firstPersonMover;
    _characterModel = firstPersonMover.GetCharacterModel();
    if (Animator* upper = _characterModel->UpperAnimator)
        upper->Controller = UpperConstructionController;
    // If this is called twice, its own controller must not be stored as the robot's.
    if (Animator* legs = _characterModel->LegsAnimator; legs && legs->Controller != LowerConstructionController)
        _originalLegsController = std::exchange(legs->Controller, LowerConstructionController);
    _characterModel->SetUpperAnimatorSettingDisabled(true);
}

// The stored controller is kept, so a repeated call merely sets it again.
void ConstructionProps::RestoreLegsAnimator()
{
    if (_characterModel && _characterModel->LegsAnimator && _originalLegsController)
        _characterModel->LegsAnimator->Controller = _originalLegsController;
}

void ConstructionProps::RestoreUpperAnimator()
{
    if (!_characterModel || !_player || _player->IsDetached())
        return;
    // No upper controller was stored. The weapon refresh follows once the animator's settings are
    // enabled again.
    _characterModel->SetUpperAnimatorSettingDisabled(false);
    _player->RefreshWeaponAnimatorProperties();
}

// Moves the things beside the robot, so that they no longer follow the machinery. Until they are
// restored, hiding or destroying this object does not reach them.
void ConstructionProps::UnparentThingsForIncineration()
{
    for (Object* thing : TransformsToUnparentForIncineration)
        if (thing && _player)
            thing->SetParent(_player->Self().Parent());
}

// They return as direct children of this object, whatever their parent was before.
void ConstructionProps::RestoreUnparentedIncinerationObjects()
{
    for (Object* thing : TransformsToUnparentForIncineration)
        if (thing)
            thing->SetParent(&Self());
}

} // namespace tarnwick
