#include "Classes/UI/Hero/HeroLists.h"

#include "Classes/Data/Heroes.h"

namespace {

TEST(HeroLists, kinds_stand_by_awakening_quality_and_number) {
    auto hero = [](int id, int awake, int quality, int unfight) {
        T_HeroInfo h;
        h.Id = uint16_t(id);
        h.Awake = int8_t(awake);
        h.Quality = uint8_t(quality);
        h.UnFight = uint8_t(unfight);
        return h;
    };
    const T_HeroInfo heroes[] = {hero(9, 2, 0, 0), hero(8, 1, 2, 0), hero(7, 1, 1, 1), hero(1, 1, 1, 0),
                                 hero(2, 1, 1, 0)};
    std::vector<const T_HeroInfo*> list;
    for (const T_HeroInfo& h : heroes) list.insert(list.begin(), &h);
    std::sort(list.begin(), list.end(), SortHeroInfo);
    for (size_t i = 0; i < list.size(); ++i) EXPECT_EQ(list[i], &heroes[i]) << i;
}

}  // namespace
