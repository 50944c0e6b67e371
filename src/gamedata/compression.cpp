#include "gamedata/compression.h"

#include <stdexcept>
#include <zlib.h>

namespace tidewake {

constexpr int GZIP = 15 + 16; // zlib's window bits: 15 for the largest window, plus 16 for the gzip format

static Bytef* Bytes(std::string_view text) { return reinterpret_cast<Bytef*>(const_cast<char*>(text.data())); }

std::string Compress(std::string_view text) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, GZIP, 9, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string bytes(deflateBound(&stream, text.size()), 0);
    stream.next_in = Bytes(text);
    stream.avail_in = uInt(text.size());
    stream.next_out = Bytes(bytes);
    stream.avail_out = uInt(bytes.size());
    deflate(&stream, Z_FINISH);
    bytes.resize(stream.total_out);
    deflateEnd(&stream);
    return bytes;
}

std::optional<std::string> Decompress(std::string_view bytes) {
    z_stream stream{};
    if (inflateInit2(&stream, GZIP) != Z_OK) throw std::bad_alloc();
    std::string text(std::max<size_t>(bytes.size() * 8, 4096), 0);
    stream.next_in = Bytes(bytes);
    stream.avail_in = uInt(bytes.size());
    // About 25 times the size of today's game data. Without a limit, one downloaded megabyte could unpack to a
    // gigabyte.
    constexpr size_t LARGEST = 8 << 20;
    int result = Z_OK;
    while (result == Z_OK && stream.total_out < LARGEST) {
        if (stream.total_out == text.size()) text.resize(text.size() * 2);
        stream.next_out = Bytes(text) + stream.total_out;
        stream.avail_out = uInt(text.size() - stream.total_out);
        result = inflate(&stream, Z_NO_FLUSH);
    }
    text.resize(stream.total_out);
    inflateEnd(&stream);
    return result == Z_STREAM_END ? std::optional(std::move(text)) : std::nullopt;
}

}
