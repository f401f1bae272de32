#include "engine/world/App.h"
#include "net/schema/ByteArrayProtocolToken.h"
#include "net/schema/ConnectProtocolToken.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/ULongListToken.h"
#include "net/schema/UpgradeCollectionToken.h"
#include "net/schema/UpgradeTypeAndLevel.h"
#include "net/schema/Vector3ListToken.h"
#include "net/schema/VoxelPositionsToken.h"

namespace tarnwick
{

namespace
{
void writeCount(BitWriter& to, size_t count) { to.Int(static_cast<int32_t>(count)); }
} // namespace

void ConnectProtocolToken::Write(BitWriter& to) const
{
    to.Int(static_cast<int32_t>(GameRequestType));
    to.Int(static_cast<int32_t>(Exclusivity));
    to.Text(MatchMakingTicket);
    to.Text(ChallengeID);
}

void ConnectProtocolToken::Read(BitReader& from)
{
    GameRequestType = static_cast<tarnwick::GameRequestType>(from.Int());
    Exclusivity = static_cast<tarnwick::Exclusivity>(from.Int());
    MatchMakingTicket = from.Text();
    ChallengeID = from.Text();
}

void VoxelPositionsToken::Write(BitWriter& to) const
{
    writeCount(to, VoxelPositions.size());
    for (int32_t position : VoxelPositions)
        to.Int(position);
}

void VoxelPositionsToken::Read(BitReader& from)
{
    VoxelPositions.clear();
    VoxelPositions.resize(static_cast<size_t>(from.Count(32)));
    for (int32_t& position : VoxelPositions)
        position = from.Int();
}

std::shared_ptr<UpgradeCollectionToken>
UpgradeCollectionToken::CreateFrom(std::span<const UpgradeTypeAndLevel> startUpgrades)
{
    auto token = std::make_shared<UpgradeCollectionToken>();
    for (const UpgradeTypeAndLevel& upgrade : startUpgrades)
        token->UpgradeCollection[upgrade.UpgradeType] = upgrade.Level;
    return token;
}

void UpgradeCollectionToken::Write(BitWriter& to) const
{
    writeCount(to, UpgradeCollection.size());
    for (auto [type, level] : UpgradeCollection)
        to.Int(static_cast<int32_t>(type)), to.Int(level);
}

void UpgradeCollectionToken::Read(BitReader& from)
{
    UpgradeCollection.clear();
    for (int left = from.Count(64); left > 0; --left)
    {
        auto type = static_cast<UpgradeType>(from.Int());
        UpgradeCollection[type] = from.Int();
    }
}

void FireSpreadToken::Write(BitWriter& to) const
{
    double now = Time().Now;
    writeCount(to, FireSpreadDictionary.size());
    for (const auto& [robot, parts] : FireSpreadDictionary)
    {
        to.Id(robot);
        writeCount(to, parts.size());
        for (const auto& [part, voxels] : parts)
        {
            to.Text(part.Name);
            to.Int(static_cast<int32_t>(part.Type));
            writeCount(to, voxels.size());
            for (const VoxelBeingDestroyed& voxel : voxels)
            {
                to.Int(voxel.VoxelPoint.X), to.Int(voxel.VoxelPoint.Y), to.Int(voxel.VoxelPoint.Z);
                to.Float(static_cast<float>(voxel.TimeToDestroy - now));
            }
        }
    }
}

void FireSpreadToken::Read(BitReader& from)
{
    FireSpreadDictionary.clear();
    auto& next = App::Current().Kept<ParticleTimes>().Next;
    double now = Time().Now;
    try
    {
        for (int robots = from.Count(48); robots > 0; --robots)
        {
            auto& parts = FireSpreadDictionary[from.Id()];
            for (int count = from.Count(80); count > 0; --count)
            {
                std::string name = from.Text();
                auto& voxels = parts[{std::move(name), static_cast<MechBodyPartType>(from.Int())}];
                for (int left = from.Count(128); left > 0; --left)
                {
                    VoxelBeingDestroyed& voxel = voxels.emplace_back();
                    voxel.VoxelPoint.X = from.Int(), voxel.VoxelPoint.Y = from.Int(), voxel.VoxelPoint.Z = from.Int();
                    voxel.TimeToDestroy = static_cast<float>(now + from.Float());
                    voxel.TimeToEmitParticle = next();
                }
            }
        }
    }
    catch (const WireError&)
    {
        FireSpreadDictionary.clear();
    }
}

void Vector3ListToken::Write(BitWriter& to) const
{
    writeCount(to, VectorList.size());
    for (const Vector3& vector : VectorList)
        to.Vector(vector);
}

void Vector3ListToken::Read(BitReader& from)
{
    VectorList.clear();
    VectorList.resize(static_cast<size_t>(from.Count(96)));
    for (Vector3& vector : VectorList)
        vector = from.Vector();
}

void ULongListToken::Write(BitWriter& to) const
{
    writeCount(to, LongList.size());
    for (uint64_t value : LongList)
        to.Unsigned64(value);
}

void ULongListToken::Read(BitReader& from)
{
    LongList.clear();
    LongList.resize(static_cast<size_t>(from.Count(64)));
    for (uint64_t& value : LongList)
        value = from.Unsigned64();
}

void ByteArrayProtocolToken::Write(BitWriter& to) const
{
    writeCount(to, ByteArray.size());
    to.Bytes(ByteArray);
}

void ByteArrayProtocolToken::Read(BitReader& from)
{
    int32_t count = from.Int();
    if (count < 0)
        throw WireError("a number of bytes is below zero");
    ByteArray = from.Bytes(static_cast<size_t>(count));
}

} // namespace tarnwick
