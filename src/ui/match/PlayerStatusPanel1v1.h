#pragma once
#include "core/input/TweenHash.h"
#include "engine/base/Colour.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Label;
class MultiplayerPlayerInfoState;

/// Shows both players of a duel side by side: names, pings, and an icon for each clone. An icon shatters when its clone
/// is used up. The panel appears on its own when a player has lost a clone.
class PlayerStatusPanel1v1 : public Component
{
public:
    /// Input action that shows the panel during a fight while it is held.
    static constexpr int PlayerListAction = 45;

    Ref<Label> PlayerNamelabel1, PlayerNamelabel2, PlayerPing1, PlayerPing2;
    Colour PingUnder100, PingUnder1000, PingOver1000;
    Ref<Object> CloneIconHolder1, CloneIconHolder2, CloneIconTemplate;
    /// The pieces that fall where an icon was.
    std::vector<Ref<Object>> ShatteredCloneTemplates;
    // Seconds.
    float WaitBeforeShatterClone = 0, TimeToStayVisibleOnCloneRefresh = 0, InitialShowTime = 0;
    /// Offset of the position from which the panel slides in.
    Vector2 HiddenPositionOffset;
    TweenHash ShowMoveHash;

    static void Describe(TypeOf<PlayerStatusPanel1v1>& type);

    void RefreshShouldBeVisible();
    void SetVisible(bool visible);
    void ShowForGameIntro();

    void OnCreated() override;
    void OnFrame() override;

private:
    struct Row
    {
        Label &Name, &Ping;
        Object& Icons;
        double& Refresh;
        int& Target;
    };
    Row row(int player);
    void refreshValues();
    void refreshClones();
    void setClones(Row row, int clones);
    void slideIn();
    void shatterLastIcon(Row row) const;

    Vector2 _visiblePosition;
    bool _hasAddedEventListeners = false;
    // -1 if the panel is not about to hide.
    float _timeBeforeHidePanel = -1;
    double _timeOfClone1Refresh = -1, _timeOfClone2Refresh = -1;
    int _targetNumClonesToDisplay1 = 0, _targetNumClonesToDisplay2 = 0;
};

} // namespace tarnwick
