#include "Classes/Data/ShopConfig.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

constexpr int SceneSkinTab = 7;

std::array<int32_t, 3> triple(const char* list) {
    std::vector<int32_t> values;
    CPublic::GetIntValue(values, list);
    values.resize(3);
    return {values[0], values[1], values[2]};
}

}  // namespace

ShopConfig* ShopConfig::Instance() {
    static ShopConfig config;
    return &config;
}

void ShopConfig::load() {
    m_loaded = true;
    m_sceneSkins.clear();
    auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/Shop_config.xml");
    for (Row tab : Row(document ? document->RootElement() : nullptr).child()) {
        if (tab.i32("Type") != SceneSkinTab) continue;
        for (Row row : tab) {
            T_SceneSkinData skin;
            row.read({{"SkinId", &skin.SkinId},
                      {"Icon", &skin.Icon},
                      {"SkinNameText", &skin.SkinNameText},
                      {"TipText", &skin.TipText},
                      {"SkinHaved", &skin.SkinHaved},
                      {"SkinFree", &skin.SkinFree},
                      {"SkinMusicPos", &skin.SkinMusicPos}});
            skin.SkinPrice = triple(row.text("SkinPrice"));
            skin.SkinTimes = triple(row.text("SkinTimes"));
            m_sceneSkins[skin.SkinId] = std::move(skin);
        }
    }
}

const T_SceneSkinData* ShopConfig::GetSceneSkinData(int skin) {
    if (!m_loaded) load();
    const auto found = m_sceneSkins.find(skin);
    return found == m_sceneSkins.end() ? nullptr : &found->second;
}
