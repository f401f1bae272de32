#pragma once
#include "engine/render/Texture.h"
#include <sys/mman.h>
#include <utility>

namespace tarnwick
{

/// A large picture that is written part by part. Only what has changed goes to the graphics side, and only what has
/// been written takes memory. It can be drawn like any texture, but has its own size and pixels.
class Sheet : public Texture
{
public:
    const int Across, Down;

    Sheet(int across, int down) : Across(across), Down(down)
    {
        // Straight from the system, which clears each part of it at its first use.
        void* memory = mmap(nullptr, size(), PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        if (memory == MAP_FAILED)
            throw std::bad_alloc();
        _pixels = static_cast<Colour32*>(memory);
        Repeats = false;
    }
    ~Sheet() override { munmap(_pixels, size()); }

    const Colour32* Row(int y) const { return _pixels + static_cast<ptrdiff_t>(y) * Across; }

    void Fill(int firstRow, int rows, Colour32 colour)
    {
        std::fill_n(_pixels + static_cast<ptrdiff_t>(firstRow) * Across, static_cast<ptrdiff_t>(rows) * Across, colour);
        changed(firstRow, rows);
    }

    void Write(int x, int y, int width, int height, const Colour32* pixels)
    {
        for (int row = 0; row < height; ++row)
            std::copy_n(pixels + static_cast<ptrdiff_t>(row) * width, width,
                        _pixels + static_cast<ptrdiff_t>(y + row) * Across + x);
        changed(y, height);
    }

    /// What has changed since the last question, or all that was ever written.
    struct Rows
    {
        int First = 0, End = 0;
    };
    Rows TakeChanges(bool all) { return all ? (_changed = {}, Rows{0, _end}) : std::exchange(_changed, {}); }

private:
    void changed(int first, int count)
    {
        const bool isFirst = _changed.First == _changed.End;
        _changed = {isFirst ? first : std::min(_changed.First, first), std::max(_changed.End, first + count)};
        _end = std::max(_end, first + count);
    }

    size_t size() const { return static_cast<size_t>(Across) * static_cast<size_t>(Down) * sizeof(Colour32); }

    Colour32* _pixels;
    Rows _changed;
    int _end = 0;
};

} // namespace tarnwick
