#pragma once
#include "ui/match/EmoteSelectionUIItem.h"
#include "ui/widgets/GamePanel.h"
#include <optional>

namespace tarnwick
{

class Character;
class FPMoveCommandInput;
class Rectangle;
class Sprite;

/// The wheel of emotes, shown while the emote key is held. Meanwhile, the input that normally turns the view selects an
/// emote, and so does a finger on the wheel. Releasing the key plays it.
class EmoteSelectionUI : public GamePanel
{
public:
    /// Has an EmoteSelectionUIItem.
    Ref<Object> IconTemplate;
    Ref<Object> IconParent;
    float IconRadius = 0;
    float SelectionMovementPerCursorMovement = 0;
    /// 0 is the centre of the wheel, 1 its rim.
    float InputDeadZone = 0;
    Ref<Rectangle> SelectionArrow;
    /// Angle of the first icon, in degrees anticlockwise from the right.
    float RotationOffsetDeg = 0;
    /// Highlights for the sector of the selected icon. The first one belongs to the first icon of a full wheel.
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
    /// Where the latest finger lies on the wheel, measured like InputDeadZone. Fingers that hold the stick or other
    /// controls do not count.
    std::optional<Vector2> touchedPlace() const;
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
