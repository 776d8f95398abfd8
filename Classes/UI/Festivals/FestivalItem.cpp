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

constexpr int Flight = 161, Glow = 208;
constexpr uint32_t TextFound = 2206;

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

    void fly(const T_ItemInfo& item) {
        const Ptr<Node> node = icon ? icon->getParent() : nullptr;
        if (!node || !node->getParent()) return stop();
        icon->remove();
        icon = nullptr;
        if (!playerFestivals->IsOpen()) return;
        found = formatText(GetTextInfo(TextFound), GetTextInfo(uint32_t(item.NameId)));
        const int flight =
            effects.add(Flight, node->getParent(), {.holder = node, .anchor = node->getParent()});
        UIEffectPlayer::GetInstance()->AddTexture(flight, item.IconPath, uiScaled(0.18f));
        effects.add(Glow, node);
    }

    Ptr<Sprite> icon;
    std::string found;  // shown as a message once the report is closed
    Effects effects;
};

}  // namespace

void PlayFestivalItemEffect(Node* node) {
    ItemShow& show = ItemShow::instance();
    show.stop();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(playerFestivals->battleItem());
    if (!node || !node->getParent() || !playerFestivals->IsOpen() || !item) return;
    playerFestivals->CleanFestivalBattleItemEvent();
    show.icon = Sprite::create(item->IconPath);
    if (!show.icon) return;
    node->addChild(show.icon);
    show.icon->setPosition(node->getContentSize().width / 2, node->getContentSize().height / 2);
    ScaleBy* jump = ScaleBy::create(0.1f, 1.06f);
    show.icon->run(
        Sequence::create({jump, jump->reverse(), Delay::create(0.3f),
                          Call::create(bind(&show, [item] { ItemShow::instance().fly(*item); }))}));
}

void StopFestivalRewardEffect() {
    ItemShow::instance().stop();
    if (const std::string found = std::exchange(ItemShow::instance().found, {});
        !found.empty() && playerFestivals->IsOpen())
        say(found);
}
