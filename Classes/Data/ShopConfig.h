// The file of the shop in the town. What the shop sells is read by the shop itself; the looks of the home
// hill are needed wherever the hill is shown.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

// A look of the home hill. Its id is also that of its map.
struct T_SceneSkinData {
    uint8_t SkinId = 0;
    int32_t SkinNameText = 0, TipText = 0;
    uint16_t SkinMusicPos = 1;
    bool SkinHaved = false;  // from the start
    bool SkinFree = false;
    std::array<int32_t, 3> SkinPrice{};  // the second is the item that pays, the third how many
    std::array<int32_t, 3> SkinTimes{};  // item and count of the exchange for a single one
    std::string Icon;
};

class ShopConfig {
public:
    static ShopConfig* Instance();

    // Null for a look that nobody sells. Reads the file when it is first asked.
    const T_SceneSkinData* GetSceneSkinData(int skin);
    // Another language, or new files.
    void Forget() { m_loaded = false; }

private:
    void load();

    bool m_loaded = false;
    std::map<int, T_SceneSkinData> m_sceneSkins;
};
