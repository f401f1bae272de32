#pragma once
#include "engine/render/Texture.h"
#include <sys/mman.h>
#include <utility>
#include <vector>

namespace tarnwick
{

/// A large picture that is written in parts. Only changes are sent to the graphics side, and only the parts that have
/// been written use memory. It can be drawn like any texture, but has its own size and pixels.
class Sheet : public Texture
{
public:
    const int Across, Down;

    Sheet(int across, int down) : Across(across), Down(down)
    {
        // Allocated directly from the system, which provides zeroed memory for each part on first use.
        void* memory = mmap(nullptr, size(), PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        if (memory == MAP_FAILED)
            throw std::bad_alloc();
        _pixels = static_cast<Colour32*>(memory);
        Repeats = false;
    }
    /// Replaces a smaller one and takes its memory, because new memory costs more than writing to it. The old pixels
    /// stay there, but do not count as written.
    Sheet(Sheet&& smaller, int down) : Across(smaller.Across), Down(down)
    {
        void* memory = mremap(smaller._pixels, smaller.size(), size(), MREMAP_MAYMOVE);
        if (memory == MAP_FAILED)
            throw std::bad_alloc();
        _pixels = static_cast<Colour32*>(memory);
        Repeats = false;
        smaller._pixels = nullptr;
        smaller._changed.clear();
        smaller._end = 0;
    }
    ~Sheet() override
    {
        if (_pixels)
            munmap(_pixels, size());
    }

    const Colour32* Row(int y) const { return _pixels + static_cast<ptrdiff_t>(y) * Across; }

    void Fill(int firstRow, int rows, Colour32 colour)
    {
        std::fill_n(_pixels + static_cast<ptrdiff_t>(firstRow) * Across, static_cast<ptrdiff_t>(rows) * Across, colour);
        changed({0, firstRow, Across, rows});
    }

    void Write(int x, int y, int width, int height, const Colour32* pixels)
    {
        for (int row = 0; row < height; ++row)
            std::copy_n(pixels + static_cast<ptrdiff_t>(row) * width, width,
                        _pixels + static_cast<ptrdiff_t>(y + row) * Across + x);
        changed({x, y, width, height});
    }

    struct Part
    {
        int X, Y, Width, Height;
        int Area() const { return Width * Height; }
    };
    /// Returns the parts that have changed since the last call, or everything that was ever written.
    std::vector<Part> TakeChanges(bool all)
    {
        if (all && _end > 0)
            _changed = {{0, 0, Across, _end}};
        return std::exchange(_changed, {});
    }

private:
    /// Keeps distant changes separate, because everything between a letter at the top and one at the bottom would be
    /// megabytes. Neighbouring changes are merged.
    void changed(Part part)
    {
        constexpr int littleMore = 4096;
        _end = std::max(_end, part.Y + part.Height);
        for (Part& other : _changed)
        {
            const int x = std::min(part.X, other.X), y = std::min(part.Y, other.Y);
            const Part both{x, y, std::max(part.X + part.Width, other.X + other.Width) - x,
                            std::max(part.Y + part.Height, other.Y + other.Height) - y};
            if (both.Area() <= part.Area() + other.Area() + littleMore)
            {
                other = both;
                return;
            }
        }
        _changed.push_back(part);
    }

    size_t size() const { return static_cast<size_t>(Across) * static_cast<size_t>(Down) * sizeof(Colour32); }

    Colour32* _pixels;
    std::vector<Part> _changed;
    int _end = 0;
};

} // namespace tarnwick
