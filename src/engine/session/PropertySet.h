/*
 * Stores property indices as bits in 64-bit words that are added on demand; an index beyond the
 * last word counts as absent.
 */
#pragma once
#include <bit>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace tarnwick
{

/// A set of an object's properties, by index.
class PropertySet
{
public:
    void Add(int index)
    {
        std::size_t word = static_cast<std::size_t>(index) / 64;
        if (word >= _words.size())
            _words.resize(word + 1);
        // Index 70 is bit 6 of word 1, since 70 / 64 is 1 and 70 % 64 is 6. The index must not be
        // negative.
        _words[word] |= 1ull << (index % 64);
    }
    void Remove(int index)
    {
        std::size_t word = static_cast<std::size_t>(index) / 64;
        if (word < _words.size())
            _words[word] &= ~(1ull << (index % 64));
    }
    bool Has(int index) const
    {
        std::size_t word = static_cast<std::size_t>(index) / 64;
        return word < _words.size() && (_words[word] >> (index % 64) & 1);
    }
    void Add(const PropertySet& others)
    {
        if (others._words.size() > _words.size())
            _words.resize(others._words.size());
        for (std::size_t i = 0; i < others._words.size(); ++i)
            _words[i] |= others._words[i];
    }
    void Clear()
    {
        // The words stay allocated, so a cleared set still has words and IsEmpty must look at
        // their values.
        for (uint64_t& word : _words)
            word = 0;
    }
    bool IsEmpty() const
    {
        for (uint64_t word : _words)
            if (word)
                return false;
        return true;
    }
    /// Visits the indices in ascending order.
    template <class Visit>
    void Each(Visit&& visit) const
    {
        // The inner loop clears the lowest set bit of a copy: 0b1010 visits 1, then 3. `visit` may
        // therefore remove the index it is given.
        for (std::size_t i = 0; i < _words.size(); ++i)
            for (uint64_t word = _words[i]; word; word &= word - 1)
                visit(static_cast<int>(i * 64) + std::countr_zero(word));
    }

private:
    std::vector<uint64_t> _words;
};

} // namespace tarnwick
