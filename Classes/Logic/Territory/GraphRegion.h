// A map of the guilds' war, with its forts and roads from a file; and the search for the shortest path over
// open roads.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct T_Ty_FortData {
    enum { Camp = 1 };  // a guild can start there
    uint8_t id = 0;
    int32_t type = 0;
    int32_t show = 0;  // its picture: 1 is a camp, higher numbers are for more important forts
    engine::Point at;
};
struct T_Ty_FortLineData {
    uint8_t from = 0, to = 0;
    std::vector<engine::Point> points;  // points of the road between `from` and `to`

    bool joins(int a, int b) const { return (from == a && to == b) || (from == b && to == a); }
};

// One map. The servers decide which one is used.
struct Stronghold {
    int number = 0;             // 0: no map was read
    int width = 0, height = 0;  // in tiles
    std::string tileFile;       // a format for the tile's row, counted from below, and its column
    std::vector<T_Ty_FortData> forts;
    std::vector<T_Ty_FortLineData> lines;

    static Stronghold read(int number);
    const T_Ty_FortData* fort(int id) const;
    const T_Ty_FortLineData* line(int a, int b) const;
};

namespace ccwalk {

class GraphRegion {
public:
    void InitRegionInfo(const Stronghold& map);  // opens all roads
    void ClearRegionInfo() { *this = {}; }

    void BlockFort(int fort) { setFort(fort, false); }
    void DredgeFort(int fort) { setFort(fort, true); }
    void BlockLine(int a, int b) { setLine(a, b, false); }
    void DredgeLine(int a, int b) { setLine(a, b, true); }

    // Finds the shortest path, with both ends; empty if there is none. If several are equally short, it takes
    // the one over the forts that come first in the file.
    void StartSearch(int from, int to);
    const std::vector<uint8_t>& GetPathList() const { return m_path; }

private:
    struct Line {  // a road between two forts, by their indexes
        size_t a, b;
        bool open;

        bool joins(size_t one, size_t other) const {
            return (a == one && b == other) || (a == other && b == one);
        }
    };
    void setFort(int fort, bool open);
    void setLine(int a, int b, bool open);
    // The forts beside `node` over open roads, in the file's order.
    std::vector<size_t> neighbours(size_t node) const;

    std::map<int, size_t> m_index;  // from a fort's id to its index
    std::vector<uint8_t> m_forts;   // ids by index
    std::vector<Line> m_lines;
    std::vector<uint8_t> m_path;
};

}  // namespace ccwalk
