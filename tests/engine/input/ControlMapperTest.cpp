#include "engine/input/ControlMapper.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Shelf : public Component, public MappingStore
{
public:
    std::map<std::string, std::string> Texts;
    int Saves = 0;
    void SetString(const std::string& key, const std::string& text) override { Texts[key] = text; }
    std::string GetString(const std::string& key) override { return Texts.at(key); }
    bool HasKey(const std::string& key) override { return Texts.contains(key); }
    void CommitSave() override { ++Saves; }
};

ControlMapper::Row row(const ControlMapper& mapper, const std::string& name)
{
    for (const ControlMapper::Row& row : mapper.Rows())
        if (row.Name == name)
            return row;
    throw std::runtime_error("no row " + name);
}
} // namespace

TEST(ControlMapper, MapsAnewAndKeepsOrForgets)
{
    std::map<std::string, std::string> kept;
    {
        TestApp app;
        InputPlayer& player = app.Get<Input>().Player();
        Shelf& shelf = app.World.Create("Shelf").Add<Shelf>();
        shelf.Load();
        ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
        mapper.Labels = {{"Back", "Zurück"}};
        ControlMapper::Row back = row(mapper, "Zurück"), jump = row(mapper, "Jump");
        EXPECT_EQ(mapper.Elements(back, ControllerKind::Keyboard), "S, Down");

        mapper.Open();
        mapper.Listen(back, ControllerKind::Keyboard);
        app.Hold(Key::Space); // took the key of another row
        app.Frames();
        EXPECT_FALSE(mapper.IsListening());
        EXPECT_EQ(mapper.Elements(back, ControllerKind::Keyboard), "Space");
        EXPECT_EQ(mapper.Elements(jump, ControllerKind::Keyboard), "");
        app.Frames();
        EXPECT_EQ(player.Axis("Move Forward"), 0); // the press that answered does not move the robot too
        app.Release(Key::Space);
        app.Frames();
        app.Hold(Key::Space);
        app.Frames();
        EXPECT_EQ(player.Axis("Move Forward"), -1);
        mapper.Close(false);
        EXPECT_EQ(mapper.Elements(jump, ControllerKind::Keyboard), "Space");
        EXPECT_EQ(shelf.Saves, 0);

        mapper.Open();
        mapper.Listen(jump, ControllerKind::Keyboard);
        app.Press(Key::J);
        app.Frames();
        mapper.Listen(jump, ControllerKind::Mouse);
        app.Press(Key::Escape);
        app.Frames();
        EXPECT_FALSE(mapper.IsListening());
        mapper.Close(true);
        EXPECT_EQ(shelf.Saves, 1);
        kept = shelf.Texts;
        EXPECT_TRUE(app.Errors.empty());
    }
    TestApp app;
    Shelf& shelf = app.World.Create("Shelf").Add<Shelf>();
    shelf.Texts = kept;
    shelf.Texts["Player0.Mouse"] = "broken";
    shelf.Load();
    ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), ControllerKind::Keyboard), "J");
    EXPECT_EQ(mapper.Elements(row(mapper, "Attack"), ControllerKind::Mouse), "Left Button");
    mapper.Reset();
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), ControllerKind::Keyboard), "Space");
}

} // namespace tarnwick
