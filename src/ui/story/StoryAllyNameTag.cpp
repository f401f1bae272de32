#include "ui/story/StoryAllyNameTag.h"

#include "core/foundation/TimeManager.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Label.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void StoryAllyNameTag::Describe(TypeOf<StoryAllyNameTag>& type) { type.Field("NameText", &StoryAllyNameTag::NameText); }

void StoryAllyNameTag::Initialize(Character& character, const std::string& name, const Colour& nameColor)
{
    _character = character;
    _followWorldTransform = Find<FollowWorldTransform>();
    Object* attached = character.GetNameTagAttachOverride();
    _followWorldTransform->TargetTransform = attached ? attached : &character.Self();
    NameText->Text = name;
    NameText->Tint = nameColor;
}

void StoryAllyNameTag::OnFrame()
{
    if (!_character || !_character->IsAlive() || CutSceneManager::Instance()->IsInCutscene())
        return Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    const bool isVisible =
        _character->Self().IsActive() && !_character->IsMainPlayer() && !TimeManager::Instance()->IsGamePaused();
    NameText->Self().SetActive(isVisible);
    _followWorldTransform->SetForceHidden(!isVisible);
}

} // namespace tarnwick
