#pragma once
#include "ui/match/EmoteSelectionUIItem.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Character;
class FPMoveCommandInput;
class Rectangle;
class Sprite;

/// The wheel of emotes. It is there while the emote key is held: whatever else turns the view then points at one of
/// them, and letting go of the key plays it.
class EmoteSelectionUI : public GamePanel
{
public:
    /// Of one EmoteSelectionUIItem.
    Ref<Object> IconTemplate;
    Ref<Object> IconParent;
    float IconRadius = 0;
    float SelectionMovementPerCursorMovement = 0;
    /// From the middle, which is 0, to the rim, which is 1.
    float InputDeadZone = 0;
    Ref<Rectangle> SelectionArrow;
    /// Where the first icon stands: degrees anticlockwise from the right.
    float RotationOffsetDeg = 0;
    /// Lights up the sector of the chosen icon. The first picture is for the first icon of a full wheel.
    std::vector<std::shared_ptr<Sprite>> SelectedHighlightSprites;
    Ref<Image> SelectedBG;
    bool HideForCursorEnabled = false;

    static void Describe(TypeOf<EmoteSelectionUI>& type);

    void Show();
    void Hide() override;
    bool IsActive() const { return _isActive; }
    void OnLocalEmoteKeyHeld(const FPMoveCommandInput& moveCommand);
    void OnLocalEmoteKeyUp(bool shouldTriggerEmote);

private:
    void rebuildIcons();
    void select(EmoteSelectionUIItem* item);
    const std::shared_ptr<Sprite>& highlightFor(float layoutAngle) const;
    void onCharacterKilled(Character* character);

    std::vector<Ref<EmoteSelectionUIItem>> _icons;
    bool _isActive = false;
    Vector2 _inputPosition;
    Ref<EmoteSelectionUIItem> _selectedItem;
    bool _hasAddedEventListeners = false;
    std::string _iconsCreatedForLanguageCode;
};

} // namespace tarnwick
