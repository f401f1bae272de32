#include "combat/weapons/WeaponKind.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(WeaponKinds, TheGameDoesNotStartWithAKindThatHasNoUsableRecord)
{
    const struct
    {
        const char *Record, *Complaint;
    } cases[] = {
        {"", "is missing or invalid"},
        {"{ \"Upgrade\": ", "is missing or invalid"},
        {R"({ "Use": "Melee", "StrokeTime": 1 })", "does not name the upgrade"},
        {R"({ "Upgrade": "Hammer" })", "does not say how the weapon is used"},
        {R"({ "Upgrade": "Hammer", "Use": "Melee" })", "does not say how long a stroke takes"},
        {R"({ "Upgrade": "Hammer", "Use": "Grenade", "KeyNumber": 4 })", "has the same key as another weapon"}};
    for (const auto& [record, complaint] : cases)
    {
        TestApp app;
        const std::string data = app.Settings.Saves + "/data";
        for (const EnumEntry& kind : EnumEntries<WeaponType>())
            Files::WriteText(data + "/weapons/" + std::string(kind.Name) + ".asset",
                             R"({ "Upgrade": "Hammer", "Use": "Grenade" })");
        Files::WriteText(data + "/weapons/Spear.asset", R"({ "Upgrade": "Hammer", "Use": "Grenade", "KeyNumber": 4 })");
        const std::string last = data + "/weapons/DualHammer.asset";
        *record ? Files::WriteText(last, record) : void(std::filesystem::remove(last));
        app.Resources.Folders = {data};
        try
        {
            WeaponKinds::Read(app);
            ADD_FAILURE() << record;
        }
        catch (const std::runtime_error& error)
        {
            EXPECT_EQ(std::string(error.what()).find("weapons/DualHammer.asset " + std::string(complaint)), 0u)
                << error.what();
        }
    }
}

} // namespace tarnwick
