#include "Classes/UI/Festivals/FestivalItem.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr int FlightEffect = 161, GlowEffect = 208;
constexpr uint32_t TextFound = 2206;

// The item's picture: first `icon`, which jumps on the report. While the picture flies, `effects` draws it.
struct ItemShow : Ref {
    static ItemShow& instance() {
        static Ptr<ItemShow> show = Ptr<ItemShow>::adopt(new ItemShow);
        return *show;
    }

    void stop() {
        if (icon) {
            icon->stopActions();
            icon->remove();
            icon = nullptr;
        }
        effects.stop();
    }

    // Lets the picture fly into the bag.
    void fly(const T_ItemInfo& item) {
        constexpr float scale = 0.18f;
        // The part of the report on which the icon is shown, and the node that contains this part.
        const Ptr<Node> place = icon ? icon->getParent() : nullptr;
        Node* around = place ? place->getParent() : nullptr;
        if (!around) return stop();  // no report shows the icon
        icon->remove();
        icon = nullptr;
        if (!playerFestivals->IsOpen()) return;
        found = formatText(GetTextInfo(TextFound), GetTextInfo(uint32_t(item.NameId)));
        const int flight = effects.add(FlightEffect, around, {.holder = place, .anchor = around});
        UIEffectPlayer::GetInstance()->AddTexture(flight, item.IconPath, uiScaled(scale));
        effects.add(GlowEffect, place);
    }

    Ptr<Sprite> icon;
    std::string found;  // shown as a message once the report is closed
    Effects effects;
};

}  // namespace

void PlayFestivalItemEffect(Node* node) {
    constexpr float growSeconds = 0.1f, grown = 1.06f, restSeconds = 0.3f;
    ItemShow& show = ItemShow::instance();
    show.stop();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(playerFestivals->battleItem());
    if (!node || !node->getParent() || !playerFestivals->IsOpen() || !item) return;
    playerFestivals->CleanFestivalBattleItemEvent();
    show.icon = Sprite::create(item->IconPath);
    if (!show.icon) return;
    node->addChild(show.icon);
    show.icon->setPosition(node->getContentSize().width / 2, node->getContentSize().height / 2);
    ScaleBy* jump = ScaleBy::create(growSeconds, grown);
    show.icon->run(
        Sequence::create({jump, jump->reverse(), Delay::create(restSeconds),
                          Call::create(bind(&show, [item] { ItemShow::instance().fly(*item); }))}));
}

void StopFestivalRewardEffect() {
    ItemShow& show = ItemShow::instance();
    show.stop();
    const std::string found = std::exchange(show.found, {});
    if (!found.empty() && playerFestivals->IsOpen()) say(found);
}
