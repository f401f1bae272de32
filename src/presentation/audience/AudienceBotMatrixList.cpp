/*
 * Computes where the members of an audience that share a model are drawn. SetSeats stores the
 * seats and their resting matrices; GetCurrentMatricies then adds the offsets of the transformers
 * and puts members with a carrier where that carrier is. An entry in _twitchSpawnTransformers
 * marks a member as taken, by a claim or by LetFollow, until it is released. The returned spans
 * can point into buffers that later calls overwrite, so use them before asking again.
 */
#include "presentation/audience/AudienceBotMatrixList.h"
#include "engine/render/Shown.h"
#include "presentation/audience/AudienceMatrixTransformers.h"
#include "presentation/audience/AudienceSpawnEnemyAnimator.h"

namespace tarnwick
{

void AudienceBotMatrixList::SetSeats(std::vector<AudienceSeat> seats)
{
    _seats = std::move(seats);
    _startMatricies.clear();
    for (AudienceSeat& seat : _seats)
    {
        seat.Angles = seat.Rotation.Euler();
        _startMatricies.push_back(Matrix::Of(seat.Position, seat.Rotation, Scale));
    }
    // Gives the buffer its full size here, so that GetCurrentMatricies can write by index without
    // allocating.
    _transformedMatricies = _startMatricies;
}

void AudienceBotMatrixList::SetMatrixTransformer(AudienceMatrixTransformer& matrixTransformer)
{
    SetMatrixTransformers({&matrixTransformer});
}

void AudienceBotMatrixList::SetMatrixTransformers(std::vector<Ref<AudienceMatrixTransformer>> matrixTransformers)
{
    _matrixTransformers = std::move(matrixTransformers);
}

std::span<const Matrix> AudienceBotMatrixList::GetCurrentMatricies() const
{
    if (_matrixTransformers.empty() || _seats.empty())
        return _startMatricies;
    const size_t count = _matrixTransformers.size();
    for (size_t first = 0; first < count; ++first)
    {
        AudienceMatrixTransformer& transformer = *_matrixTransformers[first];
        const bool isShared = transformer.IsOffsetSameForEveryRobot;
        // A shared offset is asked for once, with seat 0, even if this transformer's own seats
        // start later.
        Quaternion turn = transformer.GetRotationOffset(0, _seats[0]);
        Vector3 shift = transformer.GetPositionOffset(0, _seats[0]);
        // With 2 transformers and 5 seats, the first moves seats 0, 2 and 4, the second 1 and 3.
        for (size_t i = first; i < _seats.size(); i += count)
        {
            const AudienceSeat& seat = _seats[i];
            if (!isShared)
            {
                turn = transformer.GetRotationOffset(static_cast<int>(i), seat);
                shift = transformer.GetPositionOffset(static_cast<int>(i), seat);
            }
            _transformedMatricies[i] = Matrix::Of(seat.Position + shift, seat.Rotation * turn, Scale);
        }
    }
    // Runs after the transformers so that the carrier's pose replaces theirs.
    for (const auto& [index, carrier] : _twitchSpawnTransformers)
        _transformedMatricies[static_cast<size_t>(index)] = Matrix::Of(carrier->Position(), carrier->Rotation(), Scale);
    return _transformedMatricies;
}

std::span<const Matrix> AudienceBotMatrixList::GetMatriciesAwayFrom(const Vector3& eye) const
{
    constexpr float closeBy = 6;
    const std::span<const Matrix> all = GetCurrentMatricies();
    const auto isClose = [&](const Matrix& place) { return Distance(place.Origin, eye) < closeBy; };
    // If nobody is close, the full list goes out without a copy.
    if (std::ranges::none_of(all, isClose))
        return all;
    _matriciesAway.clear();
    std::ranges::remove_copy_if(all, std::back_inserter(_matriciesAway), isClose);
    return _matriciesAway;
}

int AudienceBotMatrixList::ClaimRandomIndexForTwitchSpawn(AudienceSpawnEnemyAnimator& spawnEnemyAnimator)
{
    std::vector<int> free;
    for (int i = 0; i < static_cast<int>(_seats.size()); ++i)
        if (!_twitchSpawnTransformers.contains(i))
            free.push_back(i);
    // `free` must not be empty here, which HasTwitchSpawnsAvailable tells beforehand.
    const int index = Shown::Here().Chance.Pick(free);
    _twitchSpawnTransformers[index] = &spawnEnemyAnimator.Carried();
    return index;
}

// `distance` is both limit and result: starting at 5 with untaken seats at 7, 4 and 3, it ends at
// 3 with index 2. One variable can thus be passed through several lists to find the nearest of
// all.
int AudienceBotMatrixList::FindNearest(const Vector3& position, float& distance) const
{
    int nearest = -1;
    for (int i = 0; i < static_cast<int>(_seats.size()); ++i)
        if (const float away = (_seats[static_cast<size_t>(i)].Position - position).Length();
            away < distance && !_twitchSpawnTransformers.contains(i))
            nearest = i, distance = away;
    return nearest;
}

void AudienceBotMatrixList::LetFollow(int audienceMemberIndex, Object& leader)
{
    const AudienceSeat& seat = _seats[static_cast<size_t>(audienceMemberIndex)];
    leader.SetPose(seat.Position, seat.Rotation);
    _twitchSpawnTransformers[audienceMemberIndex] = &leader;
}

void AudienceBotMatrixList::ReleaseFollower(const Object& leader)
{
    std::erase_if(_twitchSpawnTransformers, [&](const auto& carried) { return carried.second == &leader; });
}

} // namespace tarnwick
