#pragma once
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "robot/body/BodyPartConnector.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "robot/character/Character.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// A robot that only holds its parts.
class TestRobot : public Character
{
public:
    struct Hit
    {
        std::string Part;
        std::vector<std::string> Lost;
    };
    std::vector<Hit> Hits;
    /// It has no entity, so it only pretends to be attached.
    bool IsLoose = true;

    bool IsDetached() const override { return IsLoose; }
    NetworkId GetNetworkID() const override { return {}; }
    void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                            const Vector3&, int, bool, Character*, DamageSourceType) override
    {
        Hit& hit = Hits.emplace_back(Hit{damagedBodyPart.GetBodyPartID().Name, {}});
        for (const Ref<BaseBodyPart>& part : disconnectedBodyParts)
            hit.Lost.push_back(part->GetBodyPartID().Name);
    }
};

/// A scene with everything that bodies need to come apart, and robots built of blocks.
class BodyWorld : public GameApp
{
public:
    explicit BodyWorld()
    {
        Types.Add<TestRobot>();
        Attacks = &World.Create("Attacks").Add<AttackManager>();
        Fires = &World.Create("Fires").Add<FireManager>();
        Generator = &World.Create("Generator").Add<SeveredVolumeGenerator>();
        Generator->SeveredBodyPartTemplate.Template = Resources.Template("bodies/SeveredVoxels");
    }

    /// Adds a solid block in a slot of its own. `at` is its lower left corner in voxels, relative to the parent's slot.
    MechBodyPart& Block(const std::string& name, CubelithPoint size, CubelithPoint at, Object* parentSlot = nullptr,
                        MechBodyPartType type = MechBodyPartType::None)
    {
        Object& slot = World.Create(name, parentSlot);
        slot.SetLocalPosition(at.ToVector3() * 0.1f);
        Object& object = World.Create("Voxels", &slot);
        object.SetActive(false); // creates its parts only when it is complete
        Volume& volume = object.Add<Volume>();
        volume.XSize = size.X, volume.YSize = size.Y, volume.ZSize = size.Z;
        volume.CollisionMode = CollisionMode::MeshColliderConvex;
        volume.CollisionTrigger = true;
        volume.PaletteColors[0] = {0.5f, 0.5f, 0.5f};
        volume.GenerateBasic(FillMode::AllVoxels);
        MechBodyPart& part = object.Add<MechBodyPart>();
        part.PartType = type;
        object.SetActive(true);
        return part;
    }
    /// Connects the part in the same way as the tool does for templates.
    void Connect(MechBodyPart& child)
    {
        BodyPartConnector::Connect(child);
        if (child.ParentConnection.ParentBodyPart)
            child.ParentConnection.ParentBodyPart->OnChildPartStarted(child.ParentConnection);
    }
    /// Cuts with a blade along x, at this height in voxels, from the front to the back.
    static bool Cut(MechBodyPart& part, float y, int attack = 1, const FireSpreadDefinition* fire = nullptr)
    {
        const tarnwick::Frame& frame = *part.GetCurrentFrame();
        const Vector3 size = frame.Size().ToVector3() * 0.1f;
        auto at = [&](float x, float z) { return frame.Self().PointToWorld({x, y * 0.1f, z}); };
        return part.TryCutVolume({at(0, 0), at(size.X, 0), at(0, size.Z), at(size.X, size.Z)}, {attack}, true, fire,
                                 true);
    }
    static int Count(const MechBodyPart& part, bool (*is)(const Voxel&))
    {
        const std::vector<Voxel>& voxels = part.GetCurrentFrame()->Voxels;
        return static_cast<int>(std::count_if(voxels.begin(), voxels.end(), is));
    }
    static int Live(const MechBodyPart& part) { return Count(part, IsLive); }
    static int Dying(const MechBodyPart& part)
    {
        return Count(part, [](const Voxel& v) { return v.Active() && v.Value == 1; });
    }
    std::vector<SeveredBodyPart*> Pieces() const { return World.All<SeveredBodyPart>(); }

    AttackManager* Attacks;
    FireManager* Fires;
    SeveredVolumeGenerator* Generator;
};

} // namespace tarnwick
