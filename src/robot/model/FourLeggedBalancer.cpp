#include "robot/model/FourLeggedBalancer.h"
#include "engine/physics/Physics.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// Slope of the line from one foot to the other, in degrees. Positive if it leads down.
float descentBetweenFeet(const Vector3& from, const Vector3& to)
{
    return -std::atan2(to.Y - from.Y, (to - from).Flat().Length()) / DegreesToRadians;
}
} // namespace

void FourLeggedBalancer::Describe(TypeOf<FourLeggedBalancer>& type)
{
    type.Field("CharacterModelTransform", &FourLeggedBalancer::CharacterModelTransform);
    type.Field("FrontRightLegParts", &FourLeggedBalancer::FrontRightLegParts);
    type.Field("FrontLeftLegParts", &FourLeggedBalancer::FrontLeftLegParts);
    type.Field("BackRightLegParts", &FourLeggedBalancer::BackRightLegParts);
    type.Field("BackLeftLegParts", &FourLeggedBalancer::BackLeftLegParts);
    type.Field("FrontRightSeveredFallback", &FourLeggedBalancer::FrontRightSeveredFallback);
    type.Field("FrontLeftSeveredFallback", &FourLeggedBalancer::FrontLeftSeveredFallback);
    type.Field("BackRightSeveredFallback", &FourLeggedBalancer::BackRightSeveredFallback);
    type.Field("BackLeftSeveredFallback", &FourLeggedBalancer::BackLeftSeveredFallback);
    type.Field("MaxAngleToRotate", &FourLeggedBalancer::MaxAngleToRotate);
    type.Field("RotationMultiplierAfterDamage", &FourLeggedBalancer::RotationMultiplierAfterDamage);
    type.Field("RotationMultiplierIdle", &FourLeggedBalancer::RotationMultiplierIdle);
    type.Field("WaitBeforeReturningToidle", &FourLeggedBalancer::WaitBeforeReturningToidle);
}

void FourLeggedBalancer::OnStarted()
{
    if (Character* robot = FindAbove<Character>())
        robot->AddDeathListener({*this, [this] { _isActive = false, Destroy(); }});
    auto onHit = [this](int, const Vector3&, Character*, DamageSourceType)
    { _timeToReturnToIdle = Time().Now + WaitBeforeReturningToidle; };
    for (const auto* leg : {&FrontRightLegParts, &FrontLeftLegParts, &BackRightLegParts, &BackLeftLegParts})
        for (MechBodyPart* part : *leg)
            if (part)
                part->BodyPartDamaged.Add({*this, onHit});
    _rootParent = FrontRightLegParts.at(0)->GetRootParent();
    _isActive = true;
}

void FourLeggedBalancer::SetEnabledFromManualAnimation(bool isEnabled)
{
    _isActive = isEnabled;
    if (!isEnabled && CharacterModelTransform)
        CharacterModelTransform->SetLocalPosition({});
}

Vector3 FourLeggedBalancer::GetGroundPlantLocation(const Vector3& origin)
{
    const Hit ground = App::Current().Get<Physics>().First(Cast::Along(origin, -Vector3::Up(), 10000));
    return ground ? ground.Point : Vector3();
}

Vector3 FourLeggedBalancer::findFoot(const std::vector<Ref<MechBodyPart>>& leg, const Object* fallback) const
{
    for (const MechBodyPart* part : leg)
        if (part && part->IsConnectedToRootParent(_rootParent) && !part->HasAnyConnectionToChildBodyParts())
            if (const std::optional<Vector3> lowest = part->GetWorldPositionOfMinLocalY())
                return *lowest;
    return fallback ? fallback->Position() : Position();
}

void FourLeggedBalancer::OnFrame()
{
    if (!_isActive || !CharacterModelTransform || !CharacterModelTransform->Parent())
        return;
    const Vector3 frontRight = findFoot(FrontRightLegParts, FrontRightSeveredFallback),
                  frontLeft = findFoot(FrontLeftLegParts, FrontLeftSeveredFallback),
                  backRight = findFoot(BackRightLegParts, BackRightSeveredFallback),
                  backLeft = findFoot(BackLeftLegParts, BackLeftSeveredFallback);
    // For each direction, use the pair that includes the lower foot.
    const float side = std::min(backRight.Y, backLeft.Y) < std::min(frontRight.Y, frontLeft.Y)
                           ? descentBetweenFeet(backLeft, backRight)
                           : descentBetweenFeet(frontLeft, frontRight);
    const float length = std::min(frontLeft.Y, backLeft.Y) < std::min(frontRight.Y, backRight.Y)
                             ? descentBetweenFeet(frontLeft, backLeft)
                             : descentBetweenFeet(frontRight, backRight);

    Object& model = *CharacterModelTransform;
    Object& root = *model.Parent();
    const float lowest = std::min({frontRight.Y, frontLeft.Y, backRight.Y, backLeft.Y});
    model.SetPosition(root.Position() + Vector3(0, model.Position().Y - lowest - 0.1f, 0));

    const float share =
        (Time().Now > _timeToReturnToIdle ? RotationMultiplierIdle : RotationMultiplierAfterDamage) * Time().Delta;
    auto tilted = [&](float angle, float by)
    { return std::min(std::max(DeltaAngle(0, angle + by * share), -MaxAngleToRotate), MaxAngleToRotate); };
    FirstPersonMover* robot = root.Find<FirstPersonMover>();
    if (robot)
        robot->PauseRotationSmoothing();
    const Vector3 angles = root.LocalEuler();
    root.SetLocalEuler({tilted(angles.X, length), angles.Y, tilted(angles.Z, side)});
    if (robot)
        robot->ResumeRotationSmoothing();
}

} // namespace tarnwick
