#include "Classes/UI/Base/Faces.h"

#include <vector>

#include "Classes/Data/HeroTables.h"
#include "engine/base/FormatText.h"

std::string defaultFace(int64_t userId) {
    constexpr int Family = 10;  // each hero has this many ids; the first is the one with one star
    std::vector<const char*> faces;
    for (const auto [id, hero] : heroTables().heroes())
        if (id % Family == 1 && isRace(hero->Race) && !hero->UnFight && !hero->Awake)
            faces.push_back(hero->Icon_s);
    return faces.empty() ? "ui/res/velmora/face.png" : faces[uint64_t(userId) % faces.size()];
}

std::string GetHeroAwakeResources(int stage) {
    constexpr int lastStage = 5;
    return stage >= 1 && stage <= lastStage ? "ui/res/hero/awake" + std::to_string(stage) + ".png" : "";
}

std::string petPicture(const char* pattern, const T_HeroInfo& pet) {
    return engine::formatText(pattern, pet.Quality == QualityPurple ? 2 : 1);
}
