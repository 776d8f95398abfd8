#include "Classes/Logic/Items/CItemMgr.h"

#include "Classes/Platform/base/NotBuilt.h"

CItemMgr* CItemMgr::Instance() {
    static CItemMgr manager;
    return &manager;
}

int CItemMgr::GetItemNumByID(uint16_t) const {
    NOT_BUILT("CItemMgr::GetItemNumByID");
    return 0;
}
int CItemMgr::GetRuneNumByID(uint16_t) const {
    NOT_BUILT("CItemMgr::GetRuneNumByID");
    return 0;
}
const std::vector<ShopItem>* CItemMgr::GetShopItems(int) const {
    NOT_BUILT("CItemMgr::GetShopItems");
    return nullptr;
}
const T_Goods_Info* CItemMgr::GetGoodsDBInfo(int, uint16_t) const {
    NOT_BUILT("CItemMgr::GetGoodsDBInfo");
    return nullptr;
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
