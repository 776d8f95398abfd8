#include "Classes/Battle/video/VideoRecords.h"

#include <cstring>
#include <tuple>
#include <type_traits>

namespace video {

namespace {

constexpr uint16_t Window = 240;  // frames that one record can cover
constexpr uint8_t HasLength = 1;  // records that aren't full have this added to their kind

template <class Entry>
constexpr bool knowsItsFrame = std::is_same_v<Entry, MagicMove>;

std::string_view bytesOf(const auto& value, size_t size = sizeof value) {
    return {reinterpret_cast<const char*>(&value), size};
}

// Collects entries of one type, and writes a record when it is full.
template <class Entry>
struct Filler {
    Body<Entry> body;

    void add(uint16_t frame, Entry entry, std::string& out, uint16_t& records) {
        if constexpr (knowsItsFrame<Entry>) {
            entry.frame = frame;
        } else {
            if (!body.count) body.frame = frame;
            body.offsets[body.count] = uint8_t(frame - body.frame);
        }
        body.entries[body.count++] = entry;
        if (body.count < Entry::Slots) return;
        out.append(1, char(Entry::Kind)).append(bytesOf(body));
        body = {};
        ++records;
    }
    void flush(std::string& out, uint16_t& records) {
        if (!body.count) return;
        const auto length = uint16_t(offsetof(Body<Entry>, entries) + body.count * sizeof(Entry));
        out.append(1, char(Entry::Kind + HasLength)).append(bytesOf(length)).append(bytesOf(body, length));
        body = {};
        ++records;
    }
};

template <class Entry>
std::vector<Entry>& listOf(T_GameVideo& frame) {
    return std::get<std::vector<Entry>&>(
        std::tie(frame.inits, frame.sections, frame.spells, frame.moves, frame.commands));
}

bool canBeShown(const Frames& frames) {
    size_t inits = 0, all = 0;
    for (const auto& [number, frame] : frames) {
        if (frame.size() > MostAtOnce) return false;
        inits += frame.inits.size(), all += frame.size();
    }
    return inits <= MostInits && all <= MostEntries;
}

// What is left of a file.
struct Reader {
    std::string_view rest;

    template <class Value>
    bool take(Value& value, size_t size = sizeof(Value)) {
        if (size > sizeof value || size > rest.size()) return false;
        std::memcpy(&value, rest.data(), size);
        rest.remove_prefix(size);
        return true;
    }
};

// `length` 0: a full record.
template <class Entry>
bool readBody(Reader& in, size_t length, Frames& frames) {
    Body<Entry> body;
    if (!length) length = sizeof body;
    if (!in.take(body, length) || body.count > Entry::Slots ||
        length < offsetof(Body<Entry>, entries) + body.count * sizeof(Entry))
        return false;
    for (size_t i = 0; i < body.count; ++i) {
        uint16_t frame = 0;
        if constexpr (knowsItsFrame<Entry>)
            frame = body.entries[i].frame;
        else
            frame = uint16_t(body.frame + body.offsets[i]);
        listOf<Entry>(frames[frame]).push_back(body.entries[i]);
    }
    return true;
}

bool readRecord(Reader& in, uint8_t kind, Frames& frames) {
    uint16_t length = 0;
    if ((kind & HasLength) && (!in.take(length) || !length)) return false;
    switch (kind & ~HasLength) {
        case Init::Kind: return readBody<Init>(in, length, frames);
        case Section::Kind: return readBody<Section>(in, length, frames);
        case Spell::Kind: return readBody<Spell>(in, length, frames);
        case MagicMove::Kind: return readBody<MagicMove>(in, length, frames);
        case Command::Kind: return readBody<Command>(in, length, frames);
        default: return false;
    }
}

}  // namespace

std::string write(const Frames& frames, uint16_t& records) {
    std::string out;
    std::tuple<Filler<Init>, Filler<MagicMove>, Filler<Command>, Filler<Section>, Filler<Spell>> fillers;
    auto flush = [&] { std::apply([&](auto&... filler) { (filler.flush(out, records), ...); }, fillers); };
    int end = frames.empty() ? 0 : frames.begin()->first + Window;
    for (const auto& [number, frame] : frames) {
        if (number >= end) flush();
        while (number >= end) end += Window;
        auto add = [&, number = number](const auto& list) {
            for (const auto& entry : list)
                std::get<Filler<std::decay_t<decltype(entry)>>>(fillers).add(number, entry, out, records);
        };
        add(frame.inits), add(frame.sections), add(frame.spells), add(frame.moves), add(frame.commands);
    }
    flush();
    return out;
}

std::string write(const Foot& foot) { return char(Foot::RecordKind) + std::string(bytesOf(foot)); }

std::optional<Video> read(std::string_view file) {
    Reader in{file};
    Video video;
    if (!in.take(video.head) || !video.head.known()) return std::nullopt;
    uint16_t records = 0;
    for (uint8_t kind = 0; in.take(kind); ++records) {
        if (kind == Foot::RecordKind) {
            const bool isComplete = in.take(video.foot) && video.foot.marker == Foot::Marker &&
                                    video.foot.records == records && in.rest.empty() &&
                                    canBeShown(video.frames);
            return isComplete ? std::optional(std::move(video)) : std::nullopt;
        }
        if (!readRecord(in, kind, video.frames)) return std::nullopt;
    }
    return std::nullopt;  // the foot is missing
}

}  // namespace video
