#include "Classes/UI/Heroes/HeroPrice.h"

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

static constexpr uint32_t TextTooLittle = 31229;

bool hasRibbonsAndStars(const T_HeroInfo& kind) {
    return int64_t(GetMainPlayer()->GetHonorPoint()) >= kind.NeedHonor &&
           playerDungeons->GetDungensStarSum() >= kind.DungeonStar;
}

bool ShowHeroPrice(D_Canvas* canvas, const T_HeroInfo& kind) {
    const Player& player = *GetMainPlayer();
    const auto show = [&](const char* name, int price, int64_t owned) {
        auto* label = canvas->Find<D_Label>(name);
        label->SetText(std::to_string(price));
        label->SetColor(enoughColor(owned >= price));
    };
    show("MoneyLabel", kind.NeedGold, player.GetMoney());
    show("HonorLabel", kind.NeedHonor, player.GetHonorPoint());
    show("StarLabel", kind.DungeonStar, playerDungeons->GetDungensStarSum());
    return hasRibbonsAndStars(kind);
}

void ShowStarGain(D_Canvas* row, const std::string& before, const std::string& after) {
    const bool changes = after != before;
    row->SetText("CurNum", before);
    row->SetText("NewNum", after);
    row->Find<D_Label>("NewNum")->SetColor(changes ? Green : White);
    row->Find<D_Image>("Arrow")->SetGray(!changes);
}

void PayHeroStar(const Hero& hero, BaseFrame* screen) {
    if (!hasRibbonsAndStars(*hero.GetHeroInfo())) return say(TextTooLittle);
    const int price = hero.GetHeroInfo()->NeedGold;
    if (GetMainPlayer()->GetMoney() < price)
        PayAlertFrame::Instance()->DoPay(PayMoney, price, PayHeroPromotion, {hero.GetID()}, screen);
    else
        RequestUpgradeHeroStar(uint32_t(hero.GetID()));
}

void CheerNewStar(Effects& effects, engine::Node* hero, StarWreath wreath) {
    constexpr int sound = 901;
    effects.add(wreath, hero);
    AudioManager::Instance()->PlayEffect(sound);
}
