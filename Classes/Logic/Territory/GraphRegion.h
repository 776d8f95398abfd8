// A territory's forts and the roads between them, as its file has them, and the shortest way over the roads
// that are open.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct T_Ty_FortData {
    enum { Camp = 1 };  // a guild begins there
    uint8_t id = 0;
    int32_t type = 0;
    int32_t show = 0;  // how it looks: 1 a camp, then by how much it counts
    engine::Point at;
};
struct T_Ty_FortLineData {
    uint8_t from = 0, to = 0;
    std::vector<engine::Point> points;  // of the road, from there to there

    bool joins(int a, int b) const { return (from == a && to == b) || (from == b && to == a); }
};

// One map. The servers say on which the guilds meet.
struct Stronghold {
    int number = 0;             // 0: none has been read
    int width = 0, height = 0;  // in tiles
    std::string tileFile;       // by row, from below, and column
    std::vector<T_Ty_FortData> forts;
    std::vector<T_Ty_FortLineData> lines;

    static Stronghold read(int number);
    const T_Ty_FortData* fort(int id) const;
    const T_Ty_FortLineData* line(int a, int b) const;
};

namespace ccwalk {

class GraphRegion {
public:
    void InitRegionInfo(const Stronghold& map);  // all roads open
    void ClearRegionInfo() { *this = {}; }

    void BlockFort(int fort) { setFort(fort, false); }
    void DredgeFort(int fort) { setFort(fort, true); }
    void BlockLine(int a, int b) { setLine(a, b, false); }
    void DredgeLine(int a, int b) { setLine(a, b, true); }

    // Both ends included; empty without a way. Of ways that are equally short it is the one over the forts
    // that come first in the file.
    void StartSearch(int from, int to);
    const std::vector<uint8_t>& GetPathList() const { return m_path; }

private:
    struct Line {
        size_t a, b;
        bool open;
    };
    void setFort(int fort, bool open);
    void setLine(int a, int b, bool open);
    std::vector<size_t> neighbours(size_t node) const;  // over open roads, in the file's order

    std::map<int, size_t> m_index;  // by fort
    std::vector<uint8_t> m_forts;   // by index
    std::vector<Line> m_lines;
    std::vector<uint8_t> m_path;
};

}  // namespace ccwalk
