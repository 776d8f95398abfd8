#include "Classes/Logic/Items/CItemMgr.h"

#include "Classes/Platform/base/NotBuilt.h"

CItemMgr* CItemMgr::Instance() {
    static CItemMgr manager;
    return &manager;
}

int CItemMgr::GetItemNumByID(uint16_t id) const {
    auto found = m_items.find(id);
    return found == m_items.end() ? 0 : found->second;
}

int CItemMgr::GetRuneNumByID(uint16_t) const {
    NOT_BUILT("CItemMgr::GetRuneNumByID");
    return 0;
}

const std::vector<ShopItem>* CItemMgr::GetShopItems(int shop) const {
    auto found = m_shops.find(shop);
    return found == m_shops.end() ? nullptr : &found->second;
}

const T_Goods_Info* CItemMgr::GetGoodsDBInfo(int shop, uint16_t item) const {
    auto found = m_goods.find({shop, item});
    return found == m_goods.end() ? nullptr : &found->second;
}

int CItemMgr::CanUseItem(uint16_t) const {
    NOT_BUILT("CItemMgr::CanUseItem");
    return 0;
}
bool CItemMgr::CheckUseItemValid(uint16_t) const {
    NOT_BUILT("CItemMgr::CheckUseItemValid");
    return false;
}
bool CItemMgr::ConfirmUseFromAlert(const std::vector<int>&) {
    NOT_BUILT("CItemMgr::ConfirmUseFromAlert");
    return false;
}
void CItemMgr::SellItem(uint16_t, uint16_t) { NOT_BUILT("CItemMgr::SellItem"); }
