/*
 * Runs voxel volumes inside a small test application: blocks are generated, edited, stored,
 * copied, blown apart and rebuilt, and the tests compare the resulting voxels, meshes, colliders
 * and particles. A shared fixture builds the world, supplies solid blocks and condenses a frame
 * into a string or a count. Edits made through the setters queue the affected chunks, and meshes
 * and colliders follow only once the queue is handled, either by a direct update call or by
 * letting some application frames pass. Expected distances rest on a voxel edge of 0.1 and on
 * chunks of 16 voxels a side.
 */
#include "core/CoreTypes.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/app/TestApp.h"
#include "engine/base/Text.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "voxel/BasicAnimator.h"
#include "voxel/Chunk.h"
#include "voxel/Constructor.h"
#include "voxel/Destructor.h"
#include "voxel/Exploder.h"
#include "voxel/RandomDeformer.h"
#include "voxel/ReplaceVoxelColor.h"
#include "voxel/ReplaceVoxelColorsInChildren.h"
#include "voxel/VoxelMaterialManager.h"
#include "voxel/VoxelParticleSystem.h"
#include "voxel/VoxelTypes.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
constexpr Colour32 red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

// gtest constructs a new fixture for each test, so the world and the recorded errors never carry
// over from one test to the next.
class VolumeTest : public testing::Test
{
protected:
    VolumeTest()
    {
        // Types are registered before anything looks them up, as the deformer test does when it
        // reads its fields through app.Types.
        AddCoreTypes(app.Types);
        AddVoxels(app);
        app.World.Create("Transitions").Add<SceneTransitionManager>();
    }
    /// Creates a block of solid red voxels.
    Volume& block(CubelithPoint size, CollisionMode collisions = CollisionMode::None)
    {
        Volume& volume = app.World.Create("Block").Add<Volume>();
        volume.XSize = size.X, volume.YSize = size.Y, volume.ZSize = size.Z;
        // Set before the chunks are built, so a block that asks for colliders already has them
        // when this function returns.
        volume.CollisionMode = collisions;
        volume.PaletteColors[0] = Colour(red);
        volume.GenerateBasic(FillMode::AllVoxels);
        // Builds the meshes at once instead of leaving them to a later frame. Tests that look at
        // the queue start with an empty one.
        volume.UpdateAllChunks();
        return volume;
    }
    // Keeps the order of the queue, so comparisons check the order as well as the contents. The
    // digits are not separated, which is unambiguous only for chunk coordinates below 10.
    std::string queued(const Frame& frame)
    {
        std::string all;
        for (const CubelithPoint& cell : frame.ChunksToUpdate())
            all += Format("{0}{1}{2} ", cell.X, cell.Y, cell.Z);
        return all;
    }
    // Hidden and Inactive voxels both count as empty here. The result is signed so that it
    // compares with plain int literals.
    static int active(const Frame& frame)
    {
        return static_cast<int>(
            std::count_if(frame.Voxels.begin(), frame.Voxels.end(), [](const Voxel& v) { return v.Active(); }));
    }
    TestApp app;
};
} // namespace

TEST_F(VolumeTest, AChangeQueuesTheChunksItShowsIn)
{
    Volume& volume = block({32, 32, 32});
    Frame& frame = volume.GetCurrentFrame();
    const Voxel painted{VoxelState::Active, 128, green};
    // A voxel on a chunk border also queues the chunk beyond it, since that one may gain or lose a
    // face. The voxel's own chunk comes first: x = 15 lies in chunk 0 and touches x = 16 in chunk
    // 1. {5, 16, 15} touches two borders, y = 15 and z = 16, and so queues three chunks. At {0, 0,
    // 0} and {31, 31, 31} there is nothing beyond the border.
    struct
    {
        CubelithPoint At;
        const char* Queued;
    } const cases[] = {{{15, 3, 3}, "000 100 "},
                       {{16, 3, 3}, "100 000 "},
                       {{0, 0, 0}, "000 "},
                       {{31, 31, 31}, "111 "},
                       {{5, 16, 15}, "010 000 011 "}};
    for (const auto& c : cases)
    {
        frame.SetVoxelAtArrayPosition(c.At, painted);
        EXPECT_EQ(queued(frame), c.Queued);
        frame.UpdateChunks();
        frame.SetVoxelAtArrayPosition(c.At, painted); // no change
        // Differs from the painted voxel in its alpha alone, which is not enough to queue a chunk.
        frame.SetVoxelAtArrayPosition(c.At, {VoxelState::Active, 128, {0, 255, 0, 7}});
        EXPECT_EQ(queued(frame), "");
    }
    frame.SetVoxelAtArrayPosition(5, 5, 5, {VoxelState::Active, 1, green});
    // Both edits fall into chunk 000, which must be queued once, not twice.
    frame.SetVoxelAtArrayPosition(6, 5, 5, {VoxelState::Hidden, 1, green});
    EXPECT_EQ(queued(frame), "000 ");
    frame.UpdateChunks();
    frame.SetVoxelAtArrayPosition(6, 5, 5, {VoxelState::Inactive, 1, green}); // empty, as it was before
    // A position outside the volume is ignored: no error is recorded and no chunk is queued.
    frame.SetVoxelAtArrayPosition(-1, 5, 32, painted);
    EXPECT_EQ(queued(frame), "");
    // Unlike the whole-voxel setter above, the state setter queues the chunk even though the cell
    // goes from one empty state to another.
    frame.SetVoxelStateAtArrayPosition(6, 5, 5, VoxelState::Hidden);
    EXPECT_EQ(queued(frame), "000 ");
    app.Frames(8); // until the next batched update handles it
    EXPECT_EQ(queued(frame), "");
    EXPECT_EQ(app.Errors.size(), 0u);
}

TEST_F(VolumeTest, PlacesInTheWorldAreCutTowardsZero)
{
    Volume& volume = block({4, 4, 4});
    // The offset and the quarter turn make sure that the conversions use the full transform and
    // not just the scale of a voxel.
    volume.Self().SetPose({10, 0, 0}, Quaternion::FromEuler({0, 90, 0}));
    Frame& frame = volume.GetCurrentFrame();
    EXPECT_EQ(frame.GetVoxelArrayPosition(frame.GetVoxelWorldPosition(1, 2, 3)), CubelithPoint(1, 2, 3));
    EXPECT_EQ(frame.GetVoxelArrayPosition(frame.GetArrayIndex(1, 2, 3)), CubelithPoint(1, 2, 3));
    // -0.025 / 0.1 is -0.25, which is cut to 0, so a point slightly outside the low side still
    // finds voxel 0. On the high side 0.475 gives 4.75, cut to 4, one past the last index. Callers
    // that need a strict test must check for negative coordinates themselves.
    EXPECT_TRUE(frame.GetVoxelAtLocalPosition({-0.025f, 0.05f, 0.05f}));
    EXPECT_FALSE(frame.GetVoxelAtLocalPosition({0.475f, 0.05f, 0.05f}));
    // The point is 5 units along world z from the volume, which the quarter turn makes -5 along
    // local x, or -50 voxels. The position is returned although it lies outside the volume.
    EXPECT_EQ(frame.SetVoxelStateAtWorldPosition({10, 0, 5}, VoxelState::Hidden), Vector3(-50, 0, 0));
    EXPECT_EQ(CubelithPoint(Vector3(-0.5f, 1.9f, 2)), CubelithPoint(0, 1, 2));
    // NaN becomes 0, and values beyond the range of an int stop at its limits.
    EXPECT_EQ(CubelithPoint(Vector3(NAN, 1e30f, -1e30f)), CubelithPoint(0, INT32_MAX, INT32_MIN));
}

TEST_F(VolumeTest, ChunksAreFoundByNameOrMade)
{
    // 33 voxels along x need three chunks, the last of them one voxel wide. It starts at voxel 32,
    // hence the local position of 3.2 below.
    Volume& volume = block({33, 16, 5});
    Object& chunks = *volume.GetCurrentFrame().Self().ChildNamed("Chunks");
    ASSERT_EQ(chunks.ChildCount(), 3);
    EXPECT_EQ(chunks.Child(2).Name, "Chunk (2,0,0)");
    EXPECT_FLOAT_EQ(chunks.Child(2).LocalPosition().X, 3.2f);
    EXPECT_EQ(volume.GetCurrentFrame().Self().Name, "Frame 1");

    Volume& copy = *app.World.Instantiate(volume.Self()).Find<Volume>();
    Object& copied = *copy.GetCurrentFrame().Self().ChildNamed("Chunks");
    // The reference turns false if the object is destroyed, so it shows whether the update kept
    // the existing chunk or replaced it.
    Ref<Object> first = copied.Child(0);
    copy.UpdateAllChunks();
    EXPECT_TRUE(first); // finds it by name
    copied.Child(1).DestroyNow();
    // This copy starts with two of its three chunks, and the update has to create the missing one
    // without duplicating the others.
    Volume& broken = *app.World.Instantiate(copy.Self()).Find<Volume>();
    broken.UpdateAllChunks();
    EXPECT_EQ(broken.GetCurrentFrame().Self().ChildNamed("Chunks")->ChildCount(), 3);
    // A copy has its own voxels.
    copy.SetVoxelStateAtArrayPosition(0, 0, 0, VoxelState::Hidden);
    EXPECT_TRUE(volume.GetVoxelAtArrayPosition(0, 0, 0)->Active());
}

TEST_F(VolumeTest, CopiesOfWhatWasReadShowOneMeshUntilTheyChange)
{
    Volume& read = block({4, 4, 4}, CollisionMode::MeshColliderConvex);
    read.RuntimOnlyMesh = true;
    Frame& frame = read.GetCurrentFrame();
    // The round trip through the stored form turns the generated frame into one that was read,
    // which is the case where copies share a mesh.
    frame.FromCompressedByteArray(frame.ToCompressedByteArray());
    const auto copy = [&] { return app.World.Instantiate(read.Self()).Find<Volume>(); };
    const auto mesh = [](Volume& volume)
    { return volume.GetCurrentFrame().Self().ChildNamed("Chunks")->Child(0).Find<MeshRenderer>()->Mesh; };
    Volume &cut = *copy(), &whole = *copy();
    ASSERT_EQ(mesh(cut), mesh(whole));
    cut.SetVoxelStateAtArrayPosition(0, 0, 0, VoxelState::Hidden);
    cut.GetCurrentFrame().UpdateChunks();
    // A whole cube has 6 faces of 2 triangles, so 36 indices. Cutting off a corner adds faces, but
    // only to the copy that was changed.
    EXPECT_GT(mesh(cut)->Triangles.size(), 36u);
    EXPECT_EQ(mesh(whole)->Triangles.size(), 36u);
    // A copy made after the edit still gets the shared mesh, so the change reached neither the
    // source nor what it shares.
    EXPECT_EQ(mesh(*copy()), mesh(whole));
}

TEST_F(VolumeTest, MeshAndColliderFollowTheVoxels)
{
    Volume& volume = block({10, 10, 10}, CollisionMode::MeshColliderConvex);
    Object& chunk = volume.GetCurrentFrame().Self().ChildNamed("Chunks")->Child(0);
    MeshRenderer& renderer = *chunk.Find<MeshRenderer>();
    MeshCollider& collider = *chunk.Find<MeshCollider>();
    EXPECT_EQ(renderer.Mesh->Triangles.size(), 36u);
    Physics& physics = app.Get<Physics>();
    // The ray starts at y = 5 above a block that is 1 unit high, so it travels 4 units. Hiding the
    // upper five layers lowers the top to 0.5 and makes that 4.5.
    const Cast down = Cast::Along({0.5f, 5, 0.5f}, {0, -1, 0}, 20);
    EXPECT_NEAR(physics.First(down).Distance, 4, 0.01f);
    for (int y = 5; y < 10; ++y)
        for (int x = 0; x < 10; ++x)
            for (int z = 0; z < 10; ++z)
                volume.SetVoxelStateAtArrayPosition(x, y, z, VoxelState::Hidden);
    app.Frames(8);
    const Hit hit = physics.First(down);
    EXPECT_NEAR(hit.Distance, 4.5f, 0.01f);
    EXPECT_EQ(hit.Who, &collider); // still the same collider
    // Writing to the voxels directly bypasses the setters and queues nothing, so all chunks have
    // to be updated explicitly afterwards.
    for (Voxel& voxel : volume.GetCurrentFrame().Voxels.Own())
        voxel.State = VoxelState::Hidden;
    volume.UpdateAllChunks();
    // With no voxel left to show, the renderer holds no mesh at all rather than an empty one, and
    // the ray finds nothing to hit.
    EXPECT_FALSE(renderer.Mesh);
    EXPECT_FALSE(physics.First(down));
    // Rebuild makes the hidden voxels active again. The collider follows with the batched update,
    // hence the frames that pass before the next ray.
    volume.Rebuild();
    app.Frames(8);
    EXPECT_NEAR(physics.First(down).Distance, 4, 0.01f);
    volume.ChangeCollisionMode(CollisionMode::None);
    EXPECT_FALSE(chunk.Find<MeshCollider>());
}

TEST_F(VolumeTest, FramesAreStoredAsOneStream)
{
    const Voxel single[] = {{VoxelState::Active, 128, red}};
    Bytes raw = Gunzip(StoredVoxels::Store({single, {1, 1, 1}}), 100);
    // A voxel takes six bytes: state, value, then red, green, blue and alpha.
    EXPECT_EQ(raw, (Bytes{0x01, 0x80, 0xFF, 0x00, 0x00, 0xFF}));

    std::vector<Voxel> four(4);
    for (size_t i = 0; i < 4; ++i)
        four[i].Value = static_cast<uint8_t>(i + 1);
    // In memory x runs fastest, but in the stream z does and x runs slowest. The values 1, 2, 3, 4
    // therefore appear as 1, 3, 2, 4, read here from the second byte of each six-byte record.
    Bytes stream = StoredVoxels::Store({four.data(), {2, 1, 2}});
    raw = Gunzip(stream, 100);
    EXPECT_EQ((std::vector{raw[1], raw[7], raw[13], raw[19]}), (std::vector<uint8_t>{1, 3, 2, 4}));
    EXPECT_EQ(StoredVoxels::Restore(stream, {2, 1, 2}), four);
    // The data are too short, so the remaining voxels are empty.
    const Voxel none;
    // The four records fill x = 0 in stream order, and x = 1 stays empty. Since x runs fastest in
    // memory, filled and empty voxels alternate in the result.
    EXPECT_EQ(StoredVoxels::Restore(stream, {2, 2, 2}),
              (std::vector{four[0], none, four[1], none, four[2], none, four[3], none}));

    Volume& volume = block({4, 4, 4});
    Frame& frame = volume.GetCurrentFrame();
    frame.bserializedVoxels = std::make_shared<StoredVoxels>();
    // These bytes are no gzip stream. The failure must be reported without touching the voxels
    // that the frame already has.
    frame.bserializedVoxels->Stream = {1, 2, 3};
    frame.OnAfterDeserialize();
    ASSERT_EQ(app.Errors.size(), 2u);
    EXPECT_EQ(app.Errors[1], "Couldn't deserialise something");
    EXPECT_EQ(active(frame), 64); // unchanged, and the game continues
}

TEST_F(VolumeTest, ExplosionsHideAndThrowVoxels)
{
    VoxelParticleSystem& particles = app.World.Create("Particles").Add<VoxelParticleSystem>();
    ParticleSystem& system = particles.Self().Add<ParticleSystem>();
    system.EmissionOn = false;
    system.MaxCount = 10000;
    Volume& volume = block({20, 20, 20});
    volume.Material = std::make_shared<Material>();
    // The tint halves red, so the thrown voxels have a red of 255 * 0.5, rounded to 128.
    volume.Material->SetColour("_Tint", {0.5f, 1, 1, 1});
    // At half scale a voxel is 0.05 wide and the block spans one unit, from x = 3 to 4. The
    // explosion below is thus exactly in its middle.
    volume.Self().SetLocalScale({0.5f, 0.5f, 0.5f});
    volume.Self().SetPosition({3, 0, 0});
    app.Frames();

    const Vector3 middle(3.5f, 0.5f, 0.5f);
    // A radius of 0.25 is five voxels, and such a ball has a volume of about 524 voxels.
    Batch batch = volume.Explode(middle, 0.25f);
    const int taken = static_cast<int>(batch.Voxels.size());
    EXPECT_GT(taken, 500); // a ball with a radius of five voxels
    EXPECT_LT(taken, 700);
    EXPECT_EQ(batch.Voxels[0].Voxel.Color, (Colour32{128, 0, 0, 255}));
    for (const BatchVoxel& voxel : batch.Voxels)
        EXPECT_LE(Distance(voxel.WorldPosition, middle), 0.2501f);
    // Voxels that are already hidden are not thrown a second time.
    EXPECT_TRUE(volume.Explode(middle, 0.25f).Voxels.empty());
    EXPECT_EQ(active(volume.GetCurrentFrame()), 8000 - taken);

    // A huge explosion far away works just as well.
    Volume& beam = block({2, 40, 2});
    beam.Self().SetPosition({0, 100, 0});
    // The beam spans y = 100 to 104, so its near end is 1100 from the centre and a radius of 1099
    // falls short. 1101.97 reaches up to y = 101.97, which covers 20 layers of 4 voxels.
    EXPECT_TRUE(beam.Explode({0, -1000, 0}, 1099).Voxels.empty());
    EXPECT_EQ(beam.Explode({0, -1000, 0}, 1101.97f).Voxels.size(), 80u); // the lower half
    EXPECT_EQ(active(beam.GetCurrentFrame()), 80);
    EXPECT_EQ(beam.Explode({0, -1000, 0}, 1e6f).Voxels.size(), 80u);
    EXPECT_EQ(active(beam.GetCurrentFrame()), 0);

    // If a hundred particles are wanted, every second one of the 250 voxels becomes one.
    particles.MaxBatchParticles = 0;
    // The batch holds more than 500 voxels, so this only shortens it. The limit of 0 set above
    // still yields 125 particles instead of none.
    batch.Voxels.resize(250);
    VoxelParticleSystem::SpawnBatch(batch, [](const Vector3&) { return Vector3(0, 1, 0); });
    EXPECT_EQ(system.Count(), 125);
    // The voxel edge of 0.1 at the volume's scale of 0.5.
    EXPECT_FLOAT_EQ(system.Particles()[0].Size, 0.05f);

    // Affects only the volume it belongs to.
    Exploder& exploder = app.World.Create("Exploder", &volume.Self()).Add<Exploder>();
    Volume& other = block({20, 20, 20});
    other.Self().SetPosition({3, 0, 0});
    exploder.Self().SetPosition(middle);
    // Larger than the first explosion's 0.25, because that ball is already empty.
    exploder.ExplosionRadius = 0.4f;
    exploder.ExplodeTarget = ExplodeTargets::SelfOnly;
    exploder.Explode();
    EXPECT_LT(active(volume.GetCurrentFrame()), 8000 - taken);
    EXPECT_EQ(active(other.GetCurrentFrame()), 8000);
    other.Destruct(1, true);
    EXPECT_EQ(active(other.GetCurrentFrame()), 0);
    volume.Rebuild();
    EXPECT_EQ(active(volume.GetCurrentFrame()), 8000);
}

TEST_F(VolumeTest, VolumesBuildUpAndFallApart)
{
    Volume& volume = block({10, 10, 10});
    Constructor& builder = app.World.Create("Constructor").Add<Constructor>();
    builder.CubelithVolume = volume;
    // Must exceed the distance to the farthest voxel. From the middle of the block a corner is
    // about 0.87 away, and for the destructor below, which stays at the origin, about 1.73.
    builder.StopRadius = 2;
    builder.Self().SetPosition({0.5f, 0.5f, 0.5f});
    app.Frames(2);
    // The constructor first hides the volume and switches itself off. Activating it starts the
    // growth, and it switches itself off again when the volume is complete.
    EXPECT_EQ(active(volume.GetCurrentFrame()), 0);
    EXPECT_FALSE(builder.Self().IsActive());
    builder.Self().SetActive(true);
    app.RunFor(0.5);
    const int some = active(volume.GetCurrentFrame());
    EXPECT_GT(some, 50);
    EXPECT_LT(some, 1000);
    app.RunFor(3);
    EXPECT_EQ(active(volume.GetCurrentFrame()), 1000);
    EXPECT_FALSE(builder.Self().IsActive());

    Object& starter = app.World.Create("Starter");
    Destructor& breaker = app.World.Create("Destructor", &starter).Add<Destructor>();
    breaker.CubelithVolume = volume;
    breaker.StopRadius = 2;
    // The delay sits on the parent and starts the destructor after one second, so nothing may be
    // missing after 0.9.
    starter.Add<DestructorDelay>().Delay = 1;
    app.RunFor(0.9);
    EXPECT_EQ(active(volume.GetCurrentFrame()), 1000);
    app.RunFor(3);
    EXPECT_EQ(active(volume.GetCurrentFrame()), 0);
    EXPECT_EQ(app.Errors.size(), 0u);
}

TEST_F(VolumeTest, FallingApartBaresTheFacesOfTheNextChunk)
{
    Volume& volume = block({32, 1, 1});
    Destructor& breaker = app.World.Create("Destructor").Add<Destructor>();
    breaker.CubelithVolume = volume;
    // Small enough to take voxel 15 alone, the last one in its chunk. Voxel 16 in the next chunk
    // then shows a new face, so both chunks are queued.
    breaker.StartRadius = 0.01f;
    breaker.Self().SetPosition(volume.GetVoxelWorldPosition(15, 0, 0));
    app.Frames(2);
    // Called directly, and the queue is read before another frame passes, as a batched update
    // would empty it.
    breaker.Destruct();
    EXPECT_EQ(queued(volume.GetCurrentFrame()), "000 100 ");
}

TEST_F(VolumeTest, FramesComeAndGoAndTurn)
{
    Volume& volume = block({2, 3, 4});
    volume.SetVoxelAtArrayPosition(1, 2, 0, {VoxelState::Active, 7, green});
    volume.AddFrame(1);
    volume.AddFrame(2);
    // A new frame starts as a copy of an existing one, including the painted voxel.
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(1, 2, 0)->Value, 7);
    std::string shown;
    for (int i = 0; i < 4; ++i)
    {
        volume.NextFrame();
        // A question mark would show that the current frame's object is not active. Starting from
        // frame 2, four steps wrap round to 0, 1, 2 and 0.
        shown += std::to_string(volume.CurrentFrame) + (volume.GetCurrentFrame().Self().IsActive() ? "" : "?");
    }
    EXPECT_EQ(shown, "0120");
    volume.MoveFrameLeft();
    volume.PrevFrame();
    volume.DeleteFrame();
    // Two of the three frames remain, so 1 is the last valid index.
    EXPECT_EQ(volume.CurrentFrame, 1);
    EXPECT_EQ(volume.GetCurrentFrame().Self().Name, "Frame 2");

    volume.RotateX();
    EXPECT_EQ(CubelithPoint(volume.XSize, volume.YSize, volume.ZSize), CubelithPoint(2, 4, 3));
    // The turn swaps the sizes of y and z. The old z = 0 becomes y = 4 - 1 - 0 = 3, and the old y
    // = 2 becomes z.
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(1, 3, 2)->Value, 7);
    // Scrolling wraps round at the border whatever the second argument is: 3 goes to 0, and back
    // to 3.
    volume.ScrollY(1, true);
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(1, 0, 2)->Value, 7);
    volume.ScrollY(-1, false);
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(1, 3, 2)->Value, 7);

    volume.GetCurrentFrame().Voxels.Own().clear(); // as if its data were corrupt
    // Rotating and copying must cope with a frame that has fewer voxels than its size calls for.
    volume.RotateY();
    volume.AddFrame(0);
    EXPECT_EQ(active(volume.GetCurrentFrame()), 0);
    volume.DeleteFrame();

    BasicAnimator& animator = volume.Self().Add<BasicAnimator>();
    volume.AddFrame(0);
    volume.AddFrame(0);
    animator.OnCreated();
    animator.PingPong = true;
    animator.Interval = 0.01f;
    shown.clear();
    for (int i = 0; i < 9; ++i)
    {
        app.Frames();
        shown += std::to_string(animator.CurrentFrame);
    }
    // With four frames the last one is shown twice in a row before the direction turns, while
    // frame 0 is shown once.
    EXPECT_EQ(shown, "123321012");
}

TEST_F(VolumeTest, ADeformerKeepsToTheBoxThatItsFileNames)
{
    Volume& volume = block({4, 4, 4});
    RandomDeformer& deformer = volume.Self().Add<RandomDeformer>();
    Reader reader(app.Types);
    // The upper corner is exclusive: x covers 1 and 2, y only 2 and z only 3. Just two voxels can
    // be hidden, however many are asked for, which leaves 64 - 2 = 62.
    ReadFields(reader, deformer.Type(), ParseJson(R"({ "ConstrainToBox": true, "Interval": 0, "NumVoxels": 50,
        "ConstrainBox": { "BottomLeftFront": { "X": 1, "Y": 2, "Z": 3 }, "TopRightBack": { "X": 3, "Y": 3, "Z": 4 } } })"),
               &deformer);
    app.Frames(2);
    EXPECT_EQ(active(volume.GetCurrentFrame()), 62);
    EXPECT_FALSE(volume.GetVoxelAtArrayPosition(1, 2, 3)->Active());
    EXPECT_FALSE(volume.GetVoxelAtArrayPosition(2, 2, 3)->Active());
}

TEST_F(VolumeTest, ColoursAreReplaced)
{
    Volume& volume = block({2, 1, 1});
    volume.SetVoxelAtArrayPosition(0, 0, 0, {VoxelState::Active, 1, {200, 10, 10, 255}});
    // Colours are compared as bytes. 0.8 gives 204, which misses the voxel's 200, while 0.784
    // gives 199.92, rounded to 200.
    ReplaceVoxelColor::ReplaceColors(volume, {0.8f, 0.04f, 0.04f}, Colour(blue), true);
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(0, 0, 0)->Value, 1);
    ReplaceVoxelColor::ReplaceColors(volume, {0.784f, 0.04f, 0.04f}, Colour(blue), true);
    EXPECT_EQ(*volume.GetVoxelAtArrayPosition(0, 0, 0), (Voxel{VoxelState::Active, 0, blue}));
    // Each colour is replaced only once, even if the result is in the list, too. If a colour is listed twice, the last
    // entry counts.
    const ColorPair pairs[] = {{blue, red}, {blue, green}, {green, red}, {red, blue}};
    ReplaceVoxelColorsInChildren::ReplaceColorsStatic(volume.Self(), pairs);
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(0, 0, 0)->Color, green);
    EXPECT_EQ(volume.GetVoxelAtArrayPosition(1, 0, 0)->Color, blue);

    VoxelMaterialManager& manager = app.World.Create("Materials").Add<VoxelMaterialManager>();
    auto base = std::make_shared<Material>(), first = base->Copy(), second = base->Copy();
    manager.PutMaterialBackIntoObjectPool(base, first);
    manager.PutMaterialBackIntoObjectPool(base, second);
    // The pool hands out the material returned last first. Once it is empty it makes a new copy
    // and never gives out the base itself.
    EXPECT_EQ(manager.GetCachedCopyOfMaterial(base), second);
    EXPECT_EQ(manager.GetCachedCopyOfMaterial(base), first);
    EXPECT_NE(manager.GetCachedCopyOfMaterial(base), base);
    VoxelMaterialGlowPulse pulse;
    pulse.SharedMaterial = base, pulse.GlowIntensity1 = 2, pulse.GlowIntensity2 = 1, pulse.PulseDuration = 1;
    pulse.Advance(0.5f);
    // Halfway through the pulse the glow lies midway between 2 and 1, and it is written to the
    // shared material.
    EXPECT_FLOAT_EQ(base->Number("_GlowAmount"), 1.5f);
}

TEST_F(VolumeTest, ThePartsOfARobotTouch)
{
    const Object* source = app.Resources.Template("models/robots/Player");
    ASSERT_TRUE(source);
    Object& robot = app.World.Instantiate(*source);
    const std::vector<Volume*> parts = robot.AllBelow<Volume>();
    EXPECT_EQ(parts.size(), 20u);
    EXPECT_TRUE(robot.FindNamed("HandL"));
    for (Volume* part : parts)
    {
        // The parent of a joint holds its own part, "Voxels", as a sibling of the joint.
        Object* above = part->Self().Parent()->Parent()->ChildNamed("Voxels");
        if (!above)
            continue;
        const Frame& frame = part->GetCurrentFrame();
        const Volume& parent = *above->Find<Volume>();
        int touching = 0, overlapping = 0;
        for (int i = 0; i < static_cast<int>(frame.Voxels.size()); ++i)
        {
            if (!frame.Voxels[static_cast<size_t>(i)].Active())
                continue;
            // Neighbours are sought in world space at a distance of one voxel, so the parts have
            // to be unscaled for a step to land in the adjoining cell.
            const Vector3 middle = frame.GetVoxelWorldPosition(frame.GetVoxelArrayPosition(i));
            auto isSolid = [&](const Vector3& way)
            {
                const Frame& parentFrame = parent.GetCurrentFrame();
                const Vector3 local = parentFrame.Self().PointToLocal(middle + way * 0.1f);
                const std::optional<Voxel> voxel = parentFrame.GetVoxelAtLocalPosition(local);
                // The lookup cuts towards zero, so a point just below 0 would wrongly count as
                // voxel 0. The check on the smallest coordinate rules that out.
                return std::min({local.X, local.Y, local.Z}) > 0 && voxel && voxel->Active();
            };
            overlapping += isSolid({});
            // A voxel counts once, however many of its six neighbours belong to the parent.
            touching += isSolid({0, 1, 0}) || isSolid({0, -1, 0}) || isSolid({1, 0, 0}) || isSolid({-1, 0, 0}) ||
                        isSolid({0, 0, 1}) || isSolid({0, 0, -1});
        }
        EXPECT_GE(touching, 3) << part->Self().Path();
        EXPECT_EQ(overlapping, 0) << part->Self().Path();
    }
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

} // namespace tarnwick
