#pragma once
// How messages travel over a connection, for both of its ends. A frame is
//
//   4 bytes  length of the body      (big endian, like all numbers here)
//   2 bytes  number of the message
//   4 bytes  sequence
//   n bytes  body
//
// The sequence keeps a session whole when its connection drops. Each end numbers the messages it sends within the
// session 1, 2, 3 ... and keeps them until the other end has them. On a new connection, both ends say which message
// arrived last. All later ones are sent again, and a message that comes a second time is dropped. Messages outside of a
// session have the sequence 0.
#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace net {

struct Frame {
    std::uint16_t number = 0;
    std::uint32_t sequence = 0;
    std::string body;
};

inline constexpr std::size_t frameHead = 10;
inline constexpr std::size_t longestBody = 4 << 20;

inline std::string encode(const Frame& frame) {
    std::string bytes;
    bytes.reserve(frameHead + frame.body.size());
    const auto put = [&bytes](std::uint32_t value, int size) {
        while (size-- > 0) bytes.push_back(static_cast<char>(value >> (8 * size)));
    };
    put(static_cast<std::uint32_t>(frame.body.size()), 4);
    put(frame.number, 2);
    put(frame.sequence, 4);
    return bytes += frame.body;
}

// Cuts the arriving bytes into frames. A length over the limit is noticed from the head alone, without waiting for the
// body. After that, the stream can't be read any further and the connection has to be closed.
class FrameReader {
public:
    explicit FrameReader(std::size_t max_body = longestBody) : max_body(max_body) {}

    void add(std::string_view bytes) {
        if (!broken()) buffer.append(bytes);
    }

    std::optional<Frame> next() {
        if (broken() || buffer.size() - start < frameHead) return compact();
        const std::size_t length = get(0, 4);
        if (length > max_body) {
            too_long = true;
            buffer = {};
            start = 0;
            return {};
        }
        if (buffer.size() - start < frameHead + length) return compact();
        Frame frame{static_cast<std::uint16_t>(get(4, 2)), get(6, 4), buffer.substr(start + frameHead, length)};
        start += frameHead + length;
        return frame;
    }

    bool broken() const { return too_long; }

private:
    std::uint32_t get(std::size_t at, int size) const {
        std::uint32_t value = 0;
        for (int i = 0; i < size; ++i) value = value << 8 | static_cast<unsigned char>(buffer[start + at + i]);
        return value;
    }

    std::optional<Frame> compact() {
        buffer.erase(0, start);
        start = 0;
        return {};
    }

    std::string buffer;
    std::size_t start = 0;
    std::size_t max_body;
    bool too_long = false;
};

// The messages that one end has sent within a session and the other may not have received yet.
class Outbox {
public:
    Outbox() = default;
    // Restores an outbox whose last message had the sequence `last`. Messages before a gap in `kept` are dropped, as
    // they can't be sent again.
    Outbox(std::uint32_t last, std::deque<Frame> kept) : sequence(last) {
        for (; !kept.empty() && kept.back().sequence == last; --last) {
            frames.push_front(std::move(kept.back()));
            kept.pop_back();
        }
    }

    // Numbers the frame and keeps a copy.
    const Frame& add(std::uint16_t number, std::string body) {
        return frames.emplace_back(Frame{number, ++sequence, std::move(body)});
    }

    // Drops the messages that the other end has: all up to this sequence.
    void acknowledge(std::uint32_t received) {
        while (!frames.empty() && frames.front().sequence <= received) frames.pop_front();
    }

    // Whether all messages after this sequence are still kept. If not, the session can't be resumed.
    bool covers(std::uint32_t received) const { return received <= sequence && received + frames.size() >= sequence; }

    // Drops all but the newest `count` messages, so that they don't pile up if the other end never answers.
    void limit(std::size_t count) {
        while (frames.size() > count) frames.pop_front();
    }

    const std::deque<Frame>& unacknowledged() const { return frames; }
    std::uint32_t last() const { return sequence; }

private:
    std::deque<Frame> frames;
    std::uint32_t sequence = 0;  // of the last message
};

}  // namespace net
