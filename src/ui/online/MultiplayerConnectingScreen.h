#pragma once

#include "online/matchmaking/MatchmakingTypes.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
struct RegionPing;

/// Shown while joining a match, until the level has loaded. It says what matchmaking is doing, or what has gone wrong.
class MultiplayerConnectingScreen : public GamePanel
{
public:
    Ref<Label> ConnectingLabel, RegionPingsLabel, ErrorMessageLabel;
    Ref<Object> ConnectingSawblade;
    /// Colours for near, medium and far regions. The "soon" colours are for regions that do not accept new games yet.
    Colour GreenRegion, YellowRegion, RedRegion, SoonGreenRegion, SoonYellowRegion, SoonRedRegion;
    Ref<Object> ErrorMainMenuButton, ErrorRetryButton, TroubleshootingButton;
    Ref<Object> CrossNetworkPlayWarning_Enabled, CrossNetworkPlayWarning_Disabled;

    static void Describe(TypeOf<MultiplayerConnectingScreen>& type);

    void Show();
    /// Shows the region in which the search is running.
    void SetRegionBeingTried(BackendRegion region, bool creatingGame);
    void MainMenuClicked();
    bool StepBack(const BackPress& press) override;
    /// Repeats the search. This goes through the main menu, so that nothing of the failed attempt remains.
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
