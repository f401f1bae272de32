#include "ui/match/EmoteSelectionUIItem.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameplayAchievementManager.h"
#include "match/EmoteManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void EmoteSelectionUIItem::Describe(TypeOf<EmoteSelectionUIItem>& type)
{
    type.Field("EmoteNameLabel", &EmoteSelectionUIItem::EmoteNameLabel);
    type.Field("EmoteImage", &EmoteSelectionUIItem::EmoteImage);
    type.Field("SelectedFrame", &EmoteSelectionUIItem::SelectedFrame);
    type.Field("LockedRoot", &EmoteSelectionUIItem::LockedRoot);
    type.Field("LockedDescription", &EmoteSelectionUIItem::LockedDescription);
    type.Method("OnMouseClick", &EmoteSelectionUIItem::OnMouseClick);
}

void EmoteSelectionUIItem::Initialize(const EmoteDefinition& emoteDefinition, float layoutAngle)
{
    if (!_animator)
        _animator = Find<Animator>();
    _layoutAngle = layoutAngle;
    _emoteDefinition = &emoteDefinition;
    EmoteNameLabel->Text = emoteDefinition.GetDisplayName();
    EmoteImage->Sprite =
        emoteDefinition.ImageSprite ? emoteDefinition.ImageSprite : EmoteManager::Instance()->DefaultImageSprite;
    SetSelected(false);
    if (!LockedRoot)
        return;
    LockedRoot->SetActive(isLocked());
    if (isLocked() && LockedDescription)
        LockedDescription->Text =
            GameplayAchievementManager::Instance()->GetAchievementName(emoteDefinition.LockedByAchievementID);
}

bool EmoteSelectionUIItem::isLocked() const { return _emoteDefinition && _emoteDefinition->IsLocked(); }

void EmoteSelectionUIItem::SetSelected(bool value)
{
    SelectedFrame->SetActive(value);
    if (std::exchange(_isSelected, value) == value)
        return;
    if (_animator)
        _animator->SetBool("IsSelected", value);
    if (value)
        PlayMenuSound("EmoteSelectionSound");
}

void EmoteSelectionUIItem::OnMouseClick()
{
    if (!isLocked())
        _iconClickedCallback(*this);
    else if (_animator)
        _animator->Play("Locked");
}

std::vector<Ref<EmoteSelectionUIItem>> PlaceEmotesOnCircle(const std::vector<const EmoteDefinition*>& emotes,
                                                           const Object& itemTemplate, Object& parent, float radius,
                                                           float offset)
{
    std::vector<Ref<EmoteSelectionUIItem>> icons;
    for (const EmoteDefinition* emote : emotes)
    {
        Object& icon = App::Current().World.Instantiate(itemTemplate, Placement(parent));
        const float angle = offset + 360.0f / static_cast<float>(emotes.size()) * static_cast<float>(icons.size());
        const float radians = angle * DegreesToRadians;
        icon.Find<Rectangle>()->SetAnchoredPosition({radius * std::cos(radians), radius * std::sin(radians)});
        icons.emplace_back(*icon.Find<EmoteSelectionUIItem>())->Initialize(*emote, angle);
    }
    return icons;
}

} // namespace tarnwick
