/*
 * Times the layout and drawing of a full panel, and the search for the element under a point. Both
 * benchmarks build their tree under a Canvas and run frames first, so that the first layout is not
 * timed. After that they call the Interface directly, without the rest of a frame.
 */
#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/StackLayout.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

static void Panel500(benchmark::State& state)
{
    TestApp app;
    Object& root = app.World.Create("Root");
    root.Add<Rectangle>();
    root.Add<Canvas>();
    StackLayout& columns = root.Add<StackLayout>();
    columns.Horizontal = true;
    columns.Widths = columns.Heights = ChildSize::Stretched;
    auto sprite = std::make_shared<Sprite>();
    sprite->Border = {16, 16, 16, 16};
    sprite->Shapes = {{.Corner = 12}};
    // Ten columns of 24 cells, each with a text of its own, make 480 elements. With the columns
    // and the root there are 491.
    for (int column = 0; column < 10; ++column)
    {
        Object& list = app.World.Create("Column", &root);
        list.Add<Rectangle>();
        list.Add<StackLayout>().Widths = ChildSize::Stretched;
        for (int row = 0; row < 24; ++row)
        {
            Object& cell = app.World.Create("Cell", &list);
            cell.Add<Rectangle>().SetSize({100, 28});
            cell.Add<Image>().Sprite = sprite;
            Object& text = app.World.Create("Text", &cell);
            text.Add<Rectangle>().SetInsets(4, 0, 4, 0);
            Label& label = text.Add<Label>();
            label.Text = "Robot " + std::to_string(column * 24 + row);
            label.Size = 16;
        }
    }
    app.Frames(3);
    auto& interface = app.Get<Interface>();
    for (auto _ : state)
    {
        // Writes to a single label, the one in column 3 and row 4, which began as "Robot 76" (3 *
        // 24 + 4). The whole panel is drawn all the same.
        root.Child(3).Child(4).Child(0).Find<Label>()->Text = state.iterations() % 2 ? "Changed" : "Again";
        interface.OnDraw();
    }
}
BENCHMARK(Panel500)->Unit(benchmark::kMillisecond)->Name(FIGURE("500 elements laid out and drawn | 1 ms"));

static void Pointer500(benchmark::State& state)
{
    TestApp app;
    Object& root = app.World.Create("Root");
    root.Add<Rectangle>();
    root.Add<Canvas>();
    // No cell is given a size or place, so all 500 lie on top of each other and compete for the
    // same point.
    for (int i = 0; i < 500; ++i)
    {
        Object& cell = app.World.Create("Cell", &root);
        cell.Add<Rectangle>();
        cell.Add<Image>();
    }
    app.Frames();
    auto& interface = app.Get<Interface>();
    for (auto _ : state)
        benchmark::DoNotOptimize(interface.At({600, 300}));
}
BENCHMARK(Pointer500)->Unit(benchmark::kMillisecond)->Name(FIGURE("what of 500 elements a pointer is over | 0.1 ms"));

} // namespace tarnwick
