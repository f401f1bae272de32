#pragma once

#include "online/matchmaking/MatchmakingTypes.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
struct RegionPing;

/// Shown on the way into a match, until its level is there: what the search does at the moment, or what has gone wrong.
class MultiplayerConnectingScreen : public GamePanel
{
public:
    Ref<Label> ConnectingLabel, RegionPingsLabel, ErrorMessageLabel;
    Ref<Object> ConnectingSawblade;
    /// Of near, middling and far regions; "soon" for those that take no new games yet.
    Colour GreenRegion, YellowRegion, RedRegion, SoonGreenRegion, SoonYellowRegion, SoonRedRegion;
    Ref<Object> ErrorMainMenuButton, ErrorRetryButton, TroubleshootingButton;
    Ref<Object> CrossNetworkPlayWarning_Enabled, CrossNetworkPlayWarning_Disabled;

    static void Describe(TypeOf<MultiplayerConnectingScreen>& type);

    void Show();
    /// Where the search is now.
    void SetRegionBeingTried(BackendRegion region, bool creatingGame);
    void MainMenuClicked();
    bool StepBack(const BackPress&) override { return MainMenuClicked(), true; }
    /// The same once more: by way of the main menu, which leaves no remains of this try.
    void OnRetryClicked();

    void OnFrame() override;

private:
    void refreshState();
    void setErrorButtonsVisible(bool visible);
    void refreshCrossNetworkPlayWarning();
    std::string describeRegions() const;
    static std::string describeWait();
    const Colour& colorOf(const RegionPing& ping) const;

    std::optional<BackendRegion> _regionBeingTried;
    bool _isCreatingGame = false;
    bool _wereErrorButtonsVisibile = false;
};

} // namespace tarnwick
