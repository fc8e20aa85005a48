#include "tests/engine/samples.h"

#include <vorbis/vorbisenc.h>
#include <zlib.h>

#include <cmath>

namespace {

std::string Deflated(const std::string& content) {
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    std::string out(deflateBound(&stream, content.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = static_cast<uInt>(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

// Builds little-endian numbers of two or four bytes.
struct Bytes : std::string {
    Bytes& Two(size_t n) { return append({static_cast<char>(n), static_cast<char>(n >> 8)}), *this; }
    Bytes& Four(size_t n) { return Two(n & 0xffff).Two(n >> 16); }
    Bytes& Add(const std::string& text) { return append(text), *this; }
};

}  // namespace

std::string Zip(const std::map<std::string, std::string>& files) {
    Bytes out, directory;
    for (const auto& [name, content] : files) {
        const std::string packed = Deflated(content);
        const auto* const data = reinterpret_cast<const Bytef*>(content.data());
        Bytes facts;  // fields that both headers repeat: version, flags, method, time, checksum, sizes
        facts.Two(20).Two(0).Two(8).Four(0x210000).Four(crc32(0, data, static_cast<uInt>(content.size())));
        facts.Four(packed.size()).Four(content.size()).Two(name.size()).Two(0);
        directory.Four(0x02014b50).Two(20).Add(facts).Two(0).Two(0).Two(0).Four(0).Four(out.size()).Add(name);
        out.Four(0x04034b50).Add(facts).Add(name).Add(packed);
    }
    const size_t start = out.size();
    out.Add(directory).Four(0x06054b50).Four(0).Two(files.size()).Two(files.size());
    return out.Four(directory.size()).Four(start).Two(0);
}

std::string Tone(double seconds, int rate, int channels) {
    std::string out;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, channels, rate, 0.4f);
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);

    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    ogg_page page;
    const auto take_page = [&] {
        out.append(reinterpret_cast<char*>(page.header), static_cast<size_t>(page.header_len));
        out.append(reinterpret_cast<char*>(page.body), static_cast<size_t>(page.body_len));
    };
    while (ogg_stream_flush(&stream, &page)) take_page();

    const int length = static_cast<int>(seconds * rate);
    for (int at = 0, piece = 0; at <= length; at += std::max(piece, 1)) {
        piece = std::min(1024, length - at);  // 0 tells the encoder to finish
        float** const buffers = vorbis_analysis_buffer(&state, piece + 1);
        for (int i = 0; i < piece; i++) {
            const auto value = static_cast<float>(0.5 * std::sin(2 * M_PI * 440 * (at + i) / rate));
            for (int channel = 0; channel < channels; channel++) buffers[channel][i] = value;
        }
        vorbis_analysis_wrote(&state, piece);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);)
                ogg_stream_packetin(&stream, &packet);
            while (ogg_stream_pageout(&stream, &page)) take_page();
        }
    }
    while (ogg_stream_flush(&stream, &page)) take_page();
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return out;
}
