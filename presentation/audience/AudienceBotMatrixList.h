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

/// Where one of the audience sits.
struct AudienceSeat
{
    Vector3 Position;
    Quaternion Rotation;
    /// The same in degrees; filled in by the list.
    Vector3 Angles = {};
};

/// All of the audience who look alike: their seats, and where they are just now.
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
    /// They share the robots out among them: the first moves every N-th, and so on.
    void SetMatrixTransformers(std::vector<Ref<AudienceMatrixTransformer>> matrixTransformers);
    void ClearMatrixTransformers() { _matrixTransformers.clear(); }

    /// For this frame. Allocates nothing.
    std::span<const Matrix> GetCurrentMatricies();

    /// Somebody who is not in his seat any more is where his carrier is.
    bool HasTwitchSpawnsAvailable() const { return _twitchSpawnTransformers.size() < _seats.size(); }
    /// Only when there is one available.
    int ClaimRandomIndexForTwitchSpawn(AudienceSpawnEnemyAnimator& spawnEnemyAnimator);
    void ReleaseTwitchSpawnIndex(int audienceMemberIndex) { _twitchSpawnTransformers.erase(audienceMemberIndex); }

    /// The nearest who is in his seat, if one is nearer than that; then it becomes his distance. Else -1.
    int FindNearest(const Vector3& position, float& distance) const;
    /// From now on he is where that object is, which begins in his seat.
    void LetFollow(int audienceMemberIndex, Object& leader);
    void ReleaseFollower(const Object& leader);

private:
    std::vector<AudienceSeat> _seats;
    std::vector<Matrix> _startMatricies, _transformedMatricies;
    std::vector<Ref<AudienceMatrixTransformer>> _matrixTransformers;
    std::map<int, Ref<Object>> _twitchSpawnTransformers;
};

} // namespace tarnwick
