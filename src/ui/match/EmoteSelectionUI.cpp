#include "ui/match/EmoteSelectionUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "match/EmoteManager.h"
#include "net/schema/FPMoveCommand.h"
#include "robot/character/Character.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

void EmoteSelectionUI::Describe(TypeOf<EmoteSelectionUI>& type)
{
    type.Base<GamePanel>();
    type.Field("IconTemplate", &EmoteSelectionUI::IconTemplate);
    type.Field("IconParent", &EmoteSelectionUI::IconParent);
    type.Field("IconRadius", &EmoteSelectionUI::IconRadius);
    type.Field("SelectionMovementPerCursorMovement", &EmoteSelectionUI::SelectionMovementPerCursorMovement);
    type.Field("InputDeadZone", &EmoteSelectionUI::InputDeadZone);
    type.Field("SelectionArrow", &EmoteSelectionUI::SelectionArrow);
    type.Field("RotationOffsetDeg", &EmoteSelectionUI::RotationOffsetDeg);
    type.Field("SelectedHighlightSprites", &EmoteSelectionUI::SelectedHighlightSprites);
    type.Field("SelectedBG", &EmoteSelectionUI::SelectedBG);
    type.Field("HideForCursorEnabled", &EmoteSelectionUI::HideForCursorEnabled);
}

void EmoteSelectionUI::Show()
{
    Self().SetActive(true);
    _isActive = true;
    _inputPosition = {};
    _selectedItem = nullptr;
    rebuildIcons();
    SelectionArrow->Self().SetActive(false);
    SelectedBG->Self().SetActive(false);
    for (EmoteSelectionUIItem* icon : _icons)
        icon->SetSelected(false);
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &EmoteSelectionUI::onCharacterKilled);
    if (HideForCursorEnabled)
        events.AddEventListener(GlobalEvents::CursorEnabled, this, &EmoteSelectionUI::Hide);
}

void EmoteSelectionUI::Hide()
{
    GamePanel::Hide();
    _isActive = false;
}

void EmoteSelectionUI::rebuildIcons()
{
    const std::vector<const EmoteDefinition*> active = EmoteManager::Instance()->GetActiveEmoteDefinitions();
    const std::string language = LocalizationManager::Instance()->GetCurrentLanguageCode();
    const bool isSame = std::ranges::equal(_icons, active,
                                           [](const Ref<EmoteSelectionUIItem>& icon, const EmoteDefinition* emote)
                                           { return icon->GetEmoteDefinition().EmoteID == emote->EmoteID; });
    if (isSame && !_icons.empty() && _iconsCreatedForLanguageCode == language)
    {
        for (EmoteSelectionUIItem* icon : _icons) // an achievement may have unlocked one
            icon->Initialize(icon->GetEmoteDefinition(), icon->GetLayoutAngle());
        return;
    }
    _iconsCreatedForLanguageCode = language;
    IconParent->DestroyChildren();
    _icons = PlaceEmotesOnCircle(active, *IconTemplate, *IconParent, IconRadius, RotationOffsetDeg);
}

void EmoteSelectionUI::OnLocalEmoteKeyHeld(const FPMoveCommandInput& moveCommand)
{
    if (!_isActive)
        Show();
    // Up is always up here, and as fast as sideways, whatever the player has set for the view.
    const InputManager* devices = InputManager::Instance();
    const SettingsManager& settings = *SettingsManager::Instance();
    const float up = (devices && devices->GetCurrentLookInvert() ? -1.0f : 1.0f) / settings.GetVerticalLookFactor();
    const float reach = SelectionMovementPerCursorMovement * settings.GetMouseSensitivity();
    _inputPosition += Vector2(moveCommand.HorizontalCursorMovement, moveCommand.VerticalCursorMovement * up) * reach;
    _inputPosition = {std::clamp(_inputPosition.X, -1.0f, 1.0f), std::clamp(_inputPosition.Y, -1.0f, 1.0f)};
    _inputPosition = touchedPlace().value_or(_inputPosition);

    const bool points = _inputPosition.Length() > InputDeadZone && !_icons.empty();
    SelectionArrow->Self().SetActive(points);
    if (!points)
        return select(nullptr);
    const float angle = std::atan2(_inputPosition.Y, _inputPosition.X) * RadiansToDegrees;
    SelectionArrow->Self().SetLocalEuler({0, 0, angle});
    select(*std::ranges::min_element(_icons, {},
                                     [angle](const Ref<EmoteSelectionUIItem>& icon)
                                     { return std::abs(DeltaAngle(icon->GetLayoutAngle(), angle)); }));
}

std::optional<Vector2> EmoteSelectionUI::touchedPlace() const
{
    const MobileCtrLib* controls = MobileCtrLib::Instance();
    const Rectangle& wheel = *Find<Rectangle>();
    const float radius = wheel.Width() / 2;
    std::optional<Vector2> touched;
    for (const Touch& touch : App::Current().Get<Input>().Touches())
    {
        const bool holdsControl = controls && std::ranges::count(controls->ActiveIgnoreTouches, touch.Finger) > 0;
        const std::optional<Vector2> place = wheel.FromScreen(touch.Position);
        if (touch.Phase < TouchPhase::Ended && !holdsControl && place && place->Length() < radius)
            touched = *place / radius;
    }
    return touched;
}

void EmoteSelectionUI::select(EmoteSelectionUIItem* item)
{
    if (_selectedItem == item)
        return;
    if (_selectedItem)
        _selectedItem->SetSelected(false);
    _selectedItem = item;
    SelectedBG->Self().SetActive(item);
    if (!item)
        return;
    item->SetSelected(true);
    SelectedBG->Sprite = highlightFor(item->GetLayoutAngle());
}

const std::shared_ptr<Sprite>& EmoteSelectionUI::highlightFor(float layoutAngle) const
{
    const float step = 360.0f / static_cast<float>(SelectedHighlightSprites.size());
    return *std::ranges::min_element(SelectedHighlightSprites, {},
                                     [&](const std::shared_ptr<Sprite>& sprite)
                                     {
                                         const auto place =
                                             static_cast<float>(&sprite - SelectedHighlightSprites.data());
                                         return std::abs(DeltaAngle(RotationOffsetDeg + step * place, layoutAngle));
                                     });
}

void EmoteSelectionUI::OnLocalEmoteKeyUp(bool shouldTriggerEmote)
{
    if (_selectedItem && shouldTriggerEmote && !_selectedItem->GetEmoteDefinition().IsLocked())
        EmoteManager::Instance()->TriggerEmoteForLocalPlayer(_selectedItem->GetEmoteDefinition());
    Hide();
}

void EmoteSelectionUI::onCharacterKilled(Character* character)
{
    if (_isActive && character->IsMainPlayer())
        Hide();
}

} // namespace tarnwick
