#include "core/persistence/UserDataStoreJSON.h"
#include "tests/flow/records/RecordsTest.h"

namespace tarnwick
{

TEST_F(RecordsTest, MappingsLieAmongTheSettings)
{
    UserDataStoreJSON& store = Managers->Add<UserDataStoreJSON>();
    EXPECT_FALSE(store.HasKey("Player0.Keyboard"));
    store.SetString("Player0.Keyboard", "W, A, S, D");
    EXPECT_EQ(store.GetString("Player0.Keyboard"), "W, A, S, D");
    EXPECT_EQ(textOf("SettingsData").find("W, A, S, D"), std::string::npos);
    store.CommitSave();
    EXPECT_NE(textOf("SettingsData").find(R"("Player0.Keyboard":"W, A, S, D"}})"), std::string::npos);

    SettingsManager::Instance()->Initialize(); // creating new settings keeps the value
    store.SetString("Player0.Mouse", "left");
    store.CommitSave();
    EXPECT_EQ(SettingsManager::Instance()->GetControllerConfig()->KeyValuePrefs.size(), 2u);
}

} // namespace tarnwick
