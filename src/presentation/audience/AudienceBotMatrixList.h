#pragma once
#include "engine/base/Matrix.h"
#include "engine/world/App.h"
#include <map>

namespace tarnwick
{

class AudienceMatrixTransformer;
class AudienceSpawnEnemyAnimator;
class Material;
class Mesh;

/// The seat of an audience member.
struct AudienceSeat
{
    Vector3 Position;
    Quaternion Rotation;
    /// The same as Euler angles in degrees. The list sets them.
    Vector3 Angles = {};
};

/// All members of the audience that share a model, with their seats and their current positions.
class AudienceBotMatrixList
{
public:
    std::shared_ptr<Mesh> MeshToDraw;
    std::shared_ptr<Material> MaterialToDraw;
    Vector3 Scale{1, 1, 1};

    void SetSeats(std::vector<AudienceSeat> seats);
    const std::vector<AudienceSeat>& Seats() const { return _seats; }
    const std::vector<Matrix>& StartMatricies() const { return _startMatricies; }

    void SetMatrixTransformer(AudienceMatrixTransformer& matrixTransformer);
    /// The transformers take turns: with N of them, each one moves every N-th robot.
    void SetMatrixTransformers(std::vector<Ref<AudienceMatrixTransformer>> matrixTransformers);
    void ClearMatrixTransformers() { _matrixTransformers.clear(); }

    /// The matrices for this frame. Does not allocate memory.
    std::span<const Matrix> GetCurrentMatricies() const;
    /// The same without those who are so close to `eye` that they would cover the picture.
    std::span<const Matrix> GetMatriciesAwayFrom(const Vector3& eye) const;

    /// True if at least one member is still in their seat. The others are drawn at the position of their carrier.
    bool HasTwitchSpawnsAvailable() const { return _twitchSpawnTransformers.size() < _seats.size(); }
    /// Call this only if one is available.
    int ClaimRandomIndexForTwitchSpawn(AudienceSpawnEnemyAnimator& spawnEnemyAnimator);
    void ReleaseTwitchSpawnIndex(int audienceMemberIndex) { _twitchSpawnTransformers.erase(audienceMemberIndex); }

    /// Returns the index of the nearest member in their seat that is closer than `distance`, and sets `distance` to its
    /// distance. Returns -1 if there is none.
    int FindNearest(const Vector3& position, float& distance) const;
    /// Draws the member at the position of `leader` from now on. `leader` is first moved to the seat.
    void LetFollow(int audienceMemberIndex, Object& leader);
    void ReleaseFollower(const Object& leader);

private:
    std::vector<AudienceSeat> _seats;
    std::vector<Matrix> _startMatricies;
    mutable std::vector<Matrix> _transformedMatricies, _matriciesAway; // results, to avoid allocating them each time
    std::vector<Ref<AudienceMatrixTransformer>> _matrixTransformers;
    std::map<int, Ref<Object>> _twitchSpawnTransformers;
};

} // namespace tarnwick
