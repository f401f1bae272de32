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

/// The numbers travel.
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

/// One of the texts that turn round a station in its beams.
class UpgradeDropRobotStationBeamText : public Component
{
public:
    Ref<tarnwick::Label> Label;
    /// A number stands there so often.
    int CountDownNumberRepetitions = 1;
    /// Between them.
    std::string CountdownSpaceText;

    static void Describe(TypeOf<UpgradeDropRobotStationBeamText>& type);
    void SetText(const std::string& labelText);
    void SetColor(const Colour& color);
    /// Below 1 there is nothing to read.
    void SetCountDownNumber(int count);

    /// Nobody sees it from behind.
    void OnLateFrame() override;
};

/// Falls from the sky with upgrades. Whoever stands beside it alone for long enough gets them; while there are several,
/// nobody does. Then it is gone. Outside of the last zone lasers shoot it apart.
///
/// The server decides all that and writes it into the state; what one sees and hears follows from that on every peer.
class UpgradeDropRobotStation : public EntityEventListener<UpgradeDropRobotState>
{
public:
    // Seconds.
    float TimeToFallFromSky = 0, TimeToClaimUpgrade = 0, TimeToClaimFinalUpgrade = 0;
    float TimeToWaitAfterUpgradingToDestroy = 0, TimeBeforeCreditingUpgrade = 0, WeldingTimeToLive = 0;
    /// Of the circle in which robots are served.
    float DropAreaRadius = 5;

    // Its model.
    /// What falls.
    Ref<Object> FallingRoot;
    std::vector<Ref<MeshRenderer>> OutlineRenderers, RobotBoxRenderers, CountdownLights;
    std::vector<Ref<Object>> OutlinePosts;
    Ref<Object> Beacon;
    Ref<UpgradeDropRobotStationLaserTarget> LaserTarget;
    Ref<Light> PointLight;
    Ref<Object> IconParent, WeldingBeam, ArmInner;
    std::vector<Ref<UpgradeDropRobotStationBeamText>> BeamTextLabels;

    // Its colours: common, rare (for bundles of power) and contested.
    Colour LightColor_Common, LightColor_Rare, LightColor_Contested;
    Colour BeamTextColor_Common, BeamTextColor_Rare, BeamTextColor_Contested;
    std::shared_ptr<Material> BeaconAvailableMaterial, BeaconNonPowerAvailableMaterial, BeaconContestedMaterial;
    std::shared_ptr<Material> SidesAvailableMaterial_Rare, SidesAvailableMaterial_Common, SidesContestedMaterial;
    std::shared_ptr<Material> RobotMaterial_Common, RobotMaterial_Rare, RobotMaterial_Contested;

    static void Describe(TypeOf<UpgradeDropRobotStation>& type);

    /// On the server, at once after it was made.
    void SetUpgrades(const UpgradeTypeAndLevelList& upgradeList);
    bool IsStatus(UpgradeDropRobotStationStatus status) const;
    /// It has landed, or stands, outside of the safe zone.
    void OnTriggeredByAutoLaserArea();
    void OnAutoLaserExplodedThis();
    /// For the clip in which it welds.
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
