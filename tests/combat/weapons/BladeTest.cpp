#include "combat/weapons/SwordHitArea.h"
#include "core/audio/AudioLibrary.h"
#include "engine/physics/BoxCollider.h"
#include "tests/robot/body/BodyTest.h"

namespace tarnwick
{

namespace
{
/// A blade that lies along x and that the test moves by hand, and robots made of blocks.
class BladeTest : public testing::Test
{
protected:
    BodyWorld app;
    SwordHitArea* blade = nullptr;
    Ears& ears = app.AddManager<Ears>();

    BladeTest()
    {
        Object& object = app.World.Create("Blade");
        object.SetActive(false);
        auto& box = object.Add<BoxCollider>();
        box.SetSize({2, 0.2f, 0.6f});
        box.SetTrigger(true);
        box.SetEnabled(false);
        blade = &object.Add<SwordHitArea>();
        blade->DamageSourceType = DamageSourceType::Sword;
        blade->EdgePoint1 = App::Current().World.Create("Guard", &object);
        blade->EdgePoint2 = App::Current().World.Create("Tip", &object);
        blade->EdgePoint1->SetLocalPosition({-1, 0, 0});
        blade->EdgePoint2->SetLocalPosition({1, 0, 0});
        object.SetActive(true);
    }
    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    /// Ten voxels wide and deep, starting at z = 0.
    MechBodyPart& robot(const std::string& name, float x = 0)
    {
        Object& root = app.World.Create(name);
        root.SetPosition({x, 0, 0});
        root.Add<TestRobot>();
        return block("Trunk", {10, 10, 10}, {0, 0, 0}, &root);
    }
    /// A block with colliders.
    MechBodyPart& block(const std::string& name, CubelithPoint size, CubelithPoint at, Object* parent = nullptr)
    {
        MechBodyPart& part = app.Block(name, size, at, parent);
        part.GetMyVolume().CreateChunks();
        part.GetMyVolume().UpdateAllChunks();
        return part;
    }
    /// Moves the blade along z at a fixed height, in this many ticks.
    void swing(float y, float from, float to, int ticks)
    {
        for (int i = 0; i <= ticks; ++i)
        {
            blade->Self().SetPosition({0.5f, y, Lerp(from, to, static_cast<float>(i) / static_cast<float>(ticks))});
            app.Frames();
        }
    }
    /// Returns how many voxels a layer of the trunk has lost.
    static int lost(const MechBodyPart& part, int y)
    {
        int count = 0;
        for (int x = 0; x < 10; ++x)
            for (int z = 0; z < 10; ++z)
                count += !IsLive(*part.GetCurrentFrame()->GetVoxelAtArrayPosition(x, y, z));
        return count;
    }
};

TEST_F(BladeTest, TakesWhatItsEdgePassesWhileItIsActive)
{
    const MechBodyPart& part = robot("Victim");
    swing(0.25f, -0.5f, 1.5f, 6);
    EXPECT_EQ(part.GetNumDestroyedVoxels(), 0);
    blade->Self().SetPosition({0.5f, 0.25f, -0.5f});
    blade->SetDamageActive(true);
    swing(0.25f, -0.5f, 0.38f, 4); // and stops inside the trunk
    app.Frames(5);
    EXPECT_EQ(lost(part, 2), 40);
    EXPECT_EQ(part.GetNumDestroyedVoxels(), 40);
    swing(0.25f, 0.38f, 0.78f, 2);
    app.Frames();
    blade->SetDamageActive(false);
    swing(0.25f, 0.78f, 1.5f, 3);
    EXPECT_EQ(lost(part, 2), 80);
    EXPECT_EQ(part.GetNumDestroyedVoxels(), 80);
}

TEST_F(BladeTest, SparesTheImmuneAndIsHeardOnceOnEachRobot)
{
    const MechBodyPart& owner = robot("Owner", -0.6f);
    robot("Victim");
    const MechBodyPart& other = robot("Other", 0.7f);
    block("Arm", {2, 10, 10}, {11, 0, 0}, other.Self().Parent()->Parent());
    blade->AddImmuneCharacter(*owner.GetOwner());
    std::vector<int> attacks;
    for (int swings = 1; swings <= 2; ++swings)
    {
        blade->Self().SetPosition({0.5f, 0.25f * static_cast<float>(swings), -0.5f});
        blade->SetDamageActive(true);
        attacks.push_back(blade->GetAttackID());
        swing(0.25f * static_cast<float>(swings), -0.5f, 1.5f, 8);
        EXPECT_EQ(ears.Heard("SwordImpacts"), 2 * swings);
        blade->SetDamageActive(false);
    }
    EXPECT_NE(attacks[0], attacks[1]);
    EXPECT_EQ(owner.GetNumDestroyedVoxels(), 0);
    EXPECT_GT(other.GetNumDestroyedVoxels(), 0);
}

TEST_F(BladeTest, APartMayHaveASoundOfItsOwn)
{
    class Chiming : public BaseBodyPart
    {
    public:
        const std::vector<AudioClipDefinition>* GetSwordHitSoundOverrides() const override
        {
            return &AudioLibrary::Instance()->MindSpaceSwordImpact;
        }
    };
    Object& thing = app.World.Create("Chime", &app.World.Create("Slot"));
    EXPECT_TRUE(blade->TryPlayImpactSoundForAttackID(1, thing.Add<Chiming>(), nullptr));
    EXPECT_EQ(ears.Heard("MindSpaceSwordImpact"), 1);
    EXPECT_EQ(ears.Heard("SwordImpacts"), 0);
}

TEST_F(BladeTest, LeavesPiecesInPeaceThatWereCutOften)
{
    MechBodyPart& loose = block("Loose", {10, 10, 10}, {0, 0, 0});
    blade->DontCutPiecesAbove = 2;
    blade->Self().SetPosition({0.5f, 0.25f, -0.5f});
    blade->SetDamageActive(true);
    swing(0.25f, -0.5f, 1.5f, 10);
    EXPECT_EQ(loose.GetNumTimesCut(), 2);
}
} // namespace

} // namespace tarnwick
