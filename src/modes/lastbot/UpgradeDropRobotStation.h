#pragma once
#include "engine/render/MeshRenderer.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

class Animator;
class FirstPersonMover;
class Label;
class Light;
class UpgradeDropRobotStationLaserTarget;

/// The values are sent over the network.
enum class UpgradeDropRobotStationStatus : int
{
    None,
    Falling,
    Available,
    Contested,
    UpgradeInProgress,
    Spent,
    Exploding
};

/// One of the texts that rotate around a station in its beams.
class UpgradeDropRobotStationBeamText : public Component
{
public:
    Ref<tarnwick::Label> Label;
    /// The number of times that the countdown's number appears in the text.
    int CountDownNumberRepetitions = 1;
    /// The text between these numbers.
    std::string CountdownSpaceText;

    static void Describe(TypeOf<UpgradeDropRobotStationBeamText>& type);
    void SetText(const std::string& labelText);
    void SetColor(const Colour& color);
    /// Shows nothing if the number is below 1.
    void SetCountDownNumber(int count);

    /// Hides the text from cameras behind it.
    void OnLateFrame() override;
};

/// Falls from the sky with upgrades. A player who stands beside it alone for long enough gets them, and then it
/// disappears. While there are several players, nobody gets anything. Lasers destroy it if it is outside the final
/// zone.
///
/// The server makes these decisions and writes them into the state. Every peer derives images and sounds from the
/// state.
class UpgradeDropRobotStation : public EntityEventListener<UpgradeDropRobotState>
{
public:
    // In seconds.
    float TimeToFallFromSky = 0, TimeToClaimUpgrade = 0, TimeToClaimFinalUpgrade = 0;
    float TimeToWaitAfterUpgradingToDestroy = 0, TimeBeforeCreditingUpgrade = 0, WeldingTimeToLive = 0;
    /// The radius of the circle in which it serves players.
    float DropAreaRadius = 5;

    // The parts of its model.
    /// The part that falls.
    Ref<Object> FallingRoot;
    std::vector<Ref<MeshRenderer>> OutlineRenderers, RobotBoxRenderers, CountdownLights;
    std::vector<Ref<Object>> OutlinePosts;
    Ref<Object> Beacon;
    Ref<UpgradeDropRobotStationLaserTarget> LaserTarget;
    Ref<Light> PointLight;
    Ref<Object> IconParent, WeldingBeam, ArmInner;
    std::vector<Ref<UpgradeDropRobotStationBeamText>> BeamTextLabels;

    // Its colours for common upgrades, rare ones (power upgrades), and while it is contested.
    Colour LightColor_Common, LightColor_Rare, LightColor_Contested;
    Colour BeamTextColor_Common, BeamTextColor_Rare, BeamTextColor_Contested;
    std::shared_ptr<Material> BeaconAvailableMaterial, BeaconNonPowerAvailableMaterial, BeaconContestedMaterial;
    std::shared_ptr<Material> SidesAvailableMaterial_Rare, SidesAvailableMaterial_Common, SidesContestedMaterial;
    std::shared_ptr<Material> RobotMaterial_Common, RobotMaterial_Rare, RobotMaterial_Contested;

    static void Describe(TypeOf<UpgradeDropRobotStation>& type);

    /// Call it on the server, immediately after creating the station.
    void SetUpgrades(const UpgradeTypeAndLevelList& upgradeList);
    bool IsStatus(UpgradeDropRobotStationStatus status) const;
    /// Called if the station is outside the safe zone, either because it landed there or because the zone has shrunk.
    void OnTriggeredByAutoLaserArea();
    void OnAutoLaserExplodedThis();
    /// Called by the animation clip in which it welds.
    void CreateWeldingEffect();

    void OnCreated() override;
    void OnFrame() override;
    void Attached() override;
    void SimulateOwner() override;

private:
    // On the server.
    void setStatus(UpgradeDropRobotStationStatus status);
    std::vector<FirstPersonMover*> playersInDropArea() const;
    void serve(FirstPersonMover& player);
    void claim(FirstPersonMover& player);
    void comment(const FirstPersonMover& player) const;
    Routine creditUpgrades(std::string playFabID);
    Routine destroyAfterWait();

    // On every peer.
    float getCountdownTime() const;
    float getTimeToClaim() const;
    void refreshPresentation();
    void showIcon();
    void show(const std::shared_ptr<Material>& beacon, const std::shared_ptr<Material>& sides,
              const std::shared_ptr<Material>& robot, const Colour& light);
    void showContested();
    void switchCountdownLights(int count);
    void setBeamTexts(const std::string& text, const Colour& color);
    void showDescription();
    void refreshCountdown();
    FirstPersonMover* targetPlayer() const;
    void aimArm();

    UpgradeTypeAndLevelList _upgradeList;
    bool _hasPlayedContestedDialogue = false, _hasPlayedContestedBy3Dialogue = false, _hasDropBeenContested = false;
    Ref<Animator> _animator;
    bool _isWaitingForDestruction = false;
    float _timeStartedFalling = 0;
    int _secondsWaitedLastFrame = -1;
    Ref<Object> _upgradeIcon;
    double _timeToHideWeldingBeam = -1;
    bool _isWaitingForStateToPropagateToClient = false;
};

} // namespace tarnwick
