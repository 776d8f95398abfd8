#include "Classes/Logic/Heroes/HeroManual.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextWearSkin = 2009,
    TextChangeSkin = 2047,
    TextGetSkin = 119006,
    TextSkinFits = 119007,
    TextGetSkinWithoutHero = 119015,
    TextWearSkinWithoutHero = 119016
};

// Whether the player has a hero of this family.
bool ownsFamily(int mark) {
    const auto& heroes = GetMainPlayer()->GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(), [=](const auto& entry) {
        return entry.second->GetHeroInfo() && entry.second->GetHeroInfo()->Mark == mark;
    });
}

}  // namespace

// --- Heroes

std::string exchangeQuestion(int64_t kind) {
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(uint16_t(kind));
    const T_ItemInfo* keepsake = entry ? itemTables().GetItemDBInfo(uint16_t(entry->Item)) : nullptr;
    return engine::formatText(GetTextInfo(Texts::SwapCollected),
                              keepsake ? GetTextInfo(uint32_t(keepsake->NameId)) : "");
}

bool UI_HeroManualInfo::canBeExchanged() const { return entry && entry->ExchangeNum; }
bool UI_HeroManualInfo::IsEnough() const { return canBeExchanged() && chips >= entry->ExchangeNum; }

std::vector<UI_HeroManualInfo> heroManual(int quality) {
    std::vector<UI_HeroManualInfo> heroes;
    for (const auto& [id, entry] : heroCampTables().GetHeroManual())
        if (const T_HeroInfo* hero = heroTables().GetHeroInfo(id);
            hero && (quality == AnyQuality || hero->Quality == quality))
            heroes.push_back({entry, hero, GetMainPlayer()->GetHeroManualChip(id)});
    // First the heroes with a price in chips, those whom the player can pay for before the others. Then the
    // rest, first the awakened heroes and the better qualities. Within a quality, those who never fight come
    // last.
    const auto rank = [](const UI_HeroManualInfo& info) {
        const T_HeroInfo& hero = *info.hero;
        if (info.canBeExchanged()) return std::tuple(info.IsEnough() ? 0 : 1, -int(hero.Id), 0, 0, 0);
        return std::tuple(2, -int(hero.Awake), -int(hero.Quality), int(hero.UnFight), int(hero.Id));
    };
    std::sort(heroes.begin(), heroes.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return heroes;
}

bool canExchangeAnyHero() {
    const auto heroes = heroManual();
    return std::any_of(heroes.begin(), heroes.end(), [](const auto& hero) { return hero.IsEnough(); });
}

const T_HeroInfo* GetHeroInfoFromHeroManualByMark(int mark) {
    for (const auto& [id, entry] : heroCampTables().GetHeroManual())
        if (const T_HeroInfo* hero = heroTables().GetHeroInfo(id); hero && hero->Mark == mark) return hero;
    return nullptr;
}

// --- Skins

bool UI_HeroSkinInfo::CanExchange() const {
    return !owned &&
           ((skin->ComItemNum >= 1 && commonItems >= skin->ComItemNum) || ownItems >= skin->ItemNum);
}
bool UI_HeroSkinInfo::CanTry() const { return !owned && trialItems >= 1; }
bool UI_HeroSkinInfo::CanUpgrade() const {
    return growth && level >= 1 && size_t(level) < growth->Levels.size();
}
bool UI_HeroSkinInfo::isWorn() const { return owned && owned->worn == 1; }

int GetHeroSkinUpLv(int mark, int32_t skin) {
    for (const HeroSkinLvlInfo& level : GetMainPlayer()->GetHeroSkinLvlInfo(mark))
        if (level.skin == skin) return level.level;
    return 0;
}

UI_HeroSkinInfo heroSkin(const T_HeroSkinInfo& skin) {
    const auto& mine = GetMainPlayer()->heroSkins;
    const auto owned = mine.find(skin.SkinId);
    return {.skin = &skin,
            .owned = owned == mine.end() ? nullptr : &owned->second,
            .hero = GetHeroInfoFromHeroManualByMark(skin.Mark),
            .growth = heroSkinTables().GetHeroSkinUpInfo(skin.SkinId),
            .commonItems = skin.ComItemNum > 0 ? itemsHeld(heroSkinTables().GetHeroSkinComItemId()) : 0,
            .ownItems = itemsHeld(skin.Item),
            .trialItems = itemsHeld(skin.TryItem),
            .level = GetHeroSkinUpLv(skin.Mark, skin.SkinId)};
}

std::vector<UI_HeroSkinInfo> heroSkinList() {
    std::vector<UI_HeroSkinInfo> skins;
    for (const auto& [id, skin] : heroSkinTables().GetHeroSkins()) skins.push_back(heroSkin(*skin));
    const auto rank = [](const UI_HeroSkinInfo& skin) {
        return std::tuple(!skin.CanExchange(), !skin.CanUpgrade(), !skin.CanTry(), -skin.skin->SkinId);
    };
    std::sort(skins.begin(), skins.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return skins;
}

bool canBuyAnySkin() {
    for (const auto& [id, row] : heroSkinTables().GetHeroSkins()) {
        const UI_HeroSkinInfo skin = heroSkin(*row);
        if (!skin.owned && skin.ownItems >= row->ItemNum) return true;
    }
    return false;
}

// --- Messages of the server

static void handleAnswers() {
    Messages::on<MSG_RESP_HEROMANUAL_EXCHANGE>([](auto& message) {
        using Answer = MSG_RESP_HEROMANUAL_EXCHANGE;
        switch (Answer::Result(message.result)) {
            case Answer::Done: say(Texts::GoodSwap); return HeroNews::manualExchanged();
            case Answer::NoRoom: return say(Texts::BagTooFull);
            case Answer::TooManyHeroes:
                return say(engine::formatText(GetTextInfo(Texts::CantCarryMore), GetTextInfo(Texts::Heroes)));
        }
        say(Texts::NotNow);
    });
    Messages::on<MSG_RESP_HEROSKIN_EXCHANGE>([](auto& message) {
        if (message.result == message.TooPoor) return say(Texts::NothingPaysForIt);
        HeroNews::skinsChanged();
    });
    Messages::on<MSG_RESP_USE_HEROSKIN>([](auto& m) {
        if (!m.refused && !m.failed) say(TextSkinFits);
    });
    // A hero with another skin has another kind.
    Messages::on<MSG_RESP_UPDATE_HEROIDVIASKIN>([](auto& m) {
        for (const auto& entry : Message::entries(m.heroes, m.count)) {
            Hero* hero = GetMainPlayer()->GetHeroById(entry.hero);
            if (!hero || hero->GetBaseID() == entry.kind || !heroTables().GetHeroInfo(entry.kind)) continue;
            hero->SetBaseID(entry.kind);
            if (hero->GetNode()) ActionPlayer::GetInstance()->UpdateHeroId(hero->GetNode(), entry.kind);
        }
        HeroNews::skinsChanged();
        HeroNews::dressedAnew();
    });
}

static void answerQuestions() {
    // `ok` returns true, so that the screen that has asked opens again.
    Alerts::text(AlertExchangeHero, exchangeQuestion);
    Alerts::ok(AlertExchangeHero, [](uint16_t hero) {
        RequestHeroManualExchange(hero);
        return true;
    });
    Alerts::text(AlertSkinWithoutHero, [](int32_t id) {
        const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(id);
        return GetTextInfo(skin && ownsFamily(skin->Mark) ? TextGetSkin : TextGetSkinWithoutHero);
    });
    Alerts::ok(AlertSkinWithoutHero, [](uint16_t skin) {
        RequestHeroSkinExchange(skin, OwnSkinItem);
        return true;
    });
    Alerts::text(AlertTrySkinWithoutHero, [](int /*item*/, bool /*triesOn*/, int mark) {
        const bool hasOwnSkin = !GetMainPlayer()->GetHeroSkinLvlInfo(mark).empty();
        if (hasOwnSkin) return GetTextInfo(TextChangeSkin);
        return GetTextInfo(ownsFamily(mark) ? TextWearSkin : TextWearSkinWithoutHero);
    });
    Alerts::ok(AlertTrySkinWithoutHero, [](uint16_t item, bool triesOn, uint16_t mark) {
        RequestUseHeroSkin(item, triesOn, mark);
        return true;
    });
}

void InstallHeroManual() {
    handleAnswers();
    answerQuestions();
}
