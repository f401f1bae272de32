/*
 * Makes the voxel types known to the app and sets up the loading of .frame files. AddVoxels only
 * fills the app's type and resource registries, so it has to run before anything looks up these
 * types or files there.
 */
#include "voxel/VoxelTypes.h"
#include "engine/base/Files.h"
#include "engine/world/App.h"
#include "voxel/BasicAnimator.h"
#include "voxel/Chunk.h"
#include "voxel/CollisionDetector.h"
#include "voxel/Constructor.h"
#include "voxel/Destructor.h"
#include "voxel/Exploder.h"
#include "voxel/InnerMaterialSwapper.h"
#include "voxel/MultiPartVolume.h"
#include "voxel/RandomDeformer.h"
#include "voxel/ReplaceVoxelColor.h"
#include "voxel/ReplaceVoxelColorsInChildren.h"
#include "voxel/VoxelMaterialManager.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

void AddVoxels(App& app)
{
    app.Types.Add<Volume, Frame, Chunk, BasicAnimator, MultiPartVolume, RandomDeformer>();
    app.Types.Add<Exploder, CollisionDetector, Constructor, ConstructorDelay, Destructor, DestructorDelay>();
    app.Types.Add<ReplaceVoxelColor, ReplaceVoxelColorsInChildren, VoxelMaterialManager, InnerMaterialSwapper,
                  VoxelParticleSystem>();
    // The loader keeps the file's bytes in Stream just as they were read; nothing is decoded at
    // this point.
    app.Resources.AddLoader<StoredVoxels>({".frame"},
                                          [](App&, const std::filesystem::path& file)
                                          {
                                              auto stored = std::make_shared<StoredVoxels>();
                                              stored->Stream = Files::ReadBytes(file.string());
                                              return stored;
                                          });
}

} // namespace tarnwick
