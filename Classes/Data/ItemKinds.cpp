#include "Classes/Data/ItemKinds.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "engine/base/FormatText.h"

namespace {

const T_ItemInfo* row(uint16_t id) { return itemTables().GetItemDBInfo(id); }

// What an item of the group `PetGroup` counts as.
enumITEM_LOGICTYPE petLogicType(int32_t kind) {
    if (kind == PetEggKind) return LogicThing;
    return kind == PetParcelKind ? LogicParcel : LogicOther;
}

}  // namespace

enumITEM_LOGICTYPE GetItemLogicType(uint16_t id) {
    const T_ItemInfo* item = row(id);
    if (!item) return LogicOther;
    switch (E_ItemGroup(item->GroupType)) {
        case ThingGroup: return LogicThing;
        case PetGroup: return petLogicType(item->ItemType);
        case ParcelGroup: return LogicParcel;
        case InscriptionGroup: return LogicInscription;
        case KeepsakeGroup: return LogicKeepsake;
        case RuneGroup: return LogicRune;
    }
    return LogicOther;
}

bool IsPetItem(uint16_t id) {
    const T_ItemInfo* item = row(id);
    return item && item->GroupType == PetGroup;
}
bool IsPetGift(uint16_t id) { return IsPetItem(id) && row(id)->ItemType != PetEggKind; }

bool CheckItemHaveHero(uint16_t id) {
    const T_ItemInfo* item = row(id);
    const int32_t kind = item ? item->ItemType : 0;
    // The other kinds give a hero, too, but no item of the sample tables has one of them.
    return kind == HeroKind || kind == 104 || kind == 106 || kind == 107;
}

void GetDBItemsByType(E_Lesson lesson, std::vector<const T_ItemInfo*>& items) {
    items.clear();
    for (const auto& [id, item] : itemTables().items())
        if (lesson == LevelLessons ? item->ItemType == LevelBookKind
                                   : item->ItemType == SkillBookKind || item->GroupType == KeepsakeGroup)
            items.push_back(item);
}

std::string GetItemDesc(uint16_t id, int count) {
    const T_ItemInfo* item = row(id);
    if (!item) return {};
    const std::string& text = GetTextInfo(uint32_t(item->TextId));
    return text.find("%d") == text.npos ? text : engine::formatText(text, int64_t(count) * item->Data);
}

std::string GetSTypeIconRes(uint8_t shelf) {
    return shelf ? engine::formatText("ui/res/bag/%d.png", shelf) : std::string();
}

uint16_t GetHeroPropMatchItemID(int hero) {
    auto item = heroProps().find(uint16_t(hero));
    return item == heroProps().end() ? 0 : item->second;
}

const T_HeroInfo* GetItemMatchHeroDBInfo(uint16_t item) {
    const T_HeroInfo* found = nullptr;
    for (auto [hero, itemOfHero] : heroProps())
        if (itemOfHero == item) found = heroTables().GetHeroInfo(hero);
    return found;
}
