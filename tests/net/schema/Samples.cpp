#include "tests/net/schema/Samples.h"
#include "net/schema/ByteArrayProtocolToken.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/ULongListToken.h"
#include "net/schema/UpgradeCollectionToken.h"
#include "net/schema/Vector3ListToken.h"
#include "net/schema/VoxelPositionsToken.h"

namespace tarnwick
{

std::shared_ptr<const Token> MakeToken(std::string_view name, Random& chance)
{
    if (name == "VoxelPositionsToken")
        return std::make_shared<VoxelPositionsToken>(std::vector<int32_t>{chance.Int(0, 4096), -1, 1 << 30});
    if (name == "Vector3ListToken")
        return std::make_shared<Vector3ListToken>(std::vector<Vector3>{{1, 2, 3}, {chance.Value(), 0, -1}});
    if (name == "ULongListToken")
        return std::make_shared<ULongListToken>(std::vector<uint64_t>{~0ull, chance.Bits()});
    if (name == "ByteArrayProtocolToken")
        return std::make_shared<ByteArrayProtocolToken>(
            std::vector<uint8_t>(static_cast<size_t>(chance.Int(0, 600)), 7));
    if (name == "UpgradeCollectionToken")
    {
        auto upgrades = std::make_shared<UpgradeCollectionToken>();
        upgrades->UpgradeCollection[UpgradeType::Jetpack] = chance.Int(1, 4);
        return upgrades;
    }
    auto fire = std::make_shared<FireSpreadToken>();
    fire->FireSpreadDictionary[{0, 5}][{"Head", MechBodyPartType::Head}].resize(3);
    return fire;
}

namespace
{
template <class P>
P& at(SchemaObject& object, const PropertyInfo& info)
{
    return *reinterpret_cast<P*>(reinterpret_cast<char*>(&object) + info.Whole);
}
} // namespace

void Fill(SchemaObject& object, int property, Random& chance)
{
    const PropertyInfo& info = object.Type().Properties[static_cast<size_t>(property)];
    auto number = [&]
    {
        return static_cast<float>(
            info.How.IsRanged ? chance.Int(static_cast<int>(info.How.Lowest), static_cast<int>(info.How.Highest) + 1)
                              : chance.Int(-100000, 100000));
    };
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        at<BoolProperty>(object, info) = chance.Int(0, 2) == 1;
        break;
    case PropertyKind::Int:
        if (info.IsElement)
            at<IntsProperty<1023>>(object, info).Set(property, static_cast<int>(number()));
        else
            at<IntProperty>(object, info) = static_cast<int>(number());
        break;
    case PropertyKind::Float:
        at<FloatProperty>(object, info) = number();
        break;
    case PropertyKind::Text:
        at<TextProperty>(object, info) = std::string(info.IsUtf8 ? "Ä" : "A") + std::to_string(chance.Int(0, 1000));
        break;
    case PropertyKind::Vector:
        at<VectorProperty>(object, info) = {number(), number(), number()};
        break;
    case PropertyKind::Rotation:
        at<RotationProperty>(object, info) =
            Quaternion::FromEuler({0, 90.0f * static_cast<float>(chance.Int(0, 4)), 0});
        break;
    case PropertyKind::Id:
        at<IdProperty>(object, info) = NetworkId(static_cast<uint32_t>(chance.Int(0, 3)), chance.Bits());
        break;
    case PropertyKind::Token:
        // the only token in a state, where writes are checked and marked as changes
        if (info.TokenName == "UpgradeCollectionToken")
            at<TokenProperty<UpgradeCollectionToken>>(object, info) =
                std::static_pointer_cast<const UpgradeCollectionToken>(MakeToken(info.TokenName, chance));
        else
            info.In<std::shared_ptr<const Token>>(object) = MakeToken(info.TokenName, chance);
        break;
    case PropertyKind::Place:
        if (Object* bound = at<PlaceProperty>(object, info).Bound())
            bound->SetLocalPosition(chance.Vector({-50, 0, -50}, {50, 9, 50}));
        break;
    }
}

void Overfill(SchemaObject& object, int property)
{
    const PropertyInfo& info = object.Type().Properties[static_cast<size_t>(property)];
    if (info.Kind == PropertyKind::Int)
        at<IntProperty>(object, info) = 1000;
    else if (info.Kind == PropertyKind::Float)
        at<FloatProperty>(object, info) = 1000;
    else
        at<VectorProperty>(object, info) = {1000, 0, 0};
}

void Fill(SchemaObject& object, Random& chance)
{
    for (size_t i = 0; i < object.Type().Properties.size(); ++i)
        Fill(object, static_cast<int>(i), chance);
}

} // namespace tarnwick
