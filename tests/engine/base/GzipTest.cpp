/*
 * Checks compression in memory, both as a round trip and on damaged or oversized input. The size
 * passed to Gunzip is a limit that the output may reach but not pass. GunzipInto fills a given
 * buffer instead.
 */
#include "engine/base/Gzip.h"
#include <gtest/gtest.h>
#include <stdexcept>

using namespace tarnwick;

namespace
{

Bytes sample()
{
    Bytes data(100'000);
    for (size_t i = 0; i < data.size(); ++i)
        data[i] = static_cast<uint8_t>(i * i >> 7);
    return data;
}

} // namespace

TEST(Gzip, GivesBackWhatItTook)
{
    Bytes data = sample();
    for (GzipLevel level : {GzipLevel::Default, GzipLevel::Fastest})
    {
        Bytes stream = Gzip(data, level);
        EXPECT_EQ(stream[0], 0x1F);
        EXPECT_LT(stream.size(), data.size());
        EXPECT_EQ(Gunzip(stream, data.size()), data);
        // Packing the same data twice must give the same bytes, so the stream cannot carry the
        // current time.
        EXPECT_EQ(Gzip(data, level), stream);
    }
    EXPECT_EQ(GunzipText(Gzip("Grüße 日本"), SIZE_MAX), "Grüße 日本");
    EXPECT_EQ(GunzipText(Gzip(""), 0), "");
}

TEST(Gzip, ReportsWhatIsWrong)
{
    Bytes data = sample(), stream = Gzip(data);
    EXPECT_THROW(Gunzip(stream, data.size() - 1), std::runtime_error);
    EXPECT_THROW(Gunzip({}, 10), std::runtime_error);
    EXPECT_THROW(GunzipText(data, 10), std::runtime_error);
    EXPECT_THROW(Gunzip(std::span(stream).first(stream.size() - 1), SIZE_MAX), std::runtime_error);
    // A gzip stream ends with four bytes of checksum and four of length, so the sixth byte from
    // the end lies in the checksum.
    stream[stream.size() - 6] ^= 1; // corrupts the checksum
    EXPECT_THROW(Gunzip(stream, SIZE_MAX), std::runtime_error);
    EXPECT_THROW(GunzipInto(stream, data), std::runtime_error);
}

TEST(Gzip, FillsABufferFromTheStart)
{
    Bytes stream = Gzip("abcdef"), small(3), large(9, 'x');
    // A buffer that is too small is filled and the rest dropped without an error; one that is too
    // large keeps its old content after the text.
    EXPECT_EQ(GunzipInto(stream, small), 3u);
    EXPECT_EQ(small, (Bytes{'a', 'b', 'c'}));
    EXPECT_EQ(GunzipInto(stream, large), 6u);
    EXPECT_EQ(large[6], 'x');
}
