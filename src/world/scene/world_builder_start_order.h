#pragma once

namespace Velmora::WorldBuilderStartOrder {

// The home scene's services that are made at its start come about in this order, whoever binds them:
//
//     container.Single<WorldCameraInputController>().AtStart().Order(WorldBuilderStartOrder::k_cameraInput);
//
// The world stands before its camera takes touches, and both before the interface asks what there is.
enum {
    k_remoteSettings = -90,
    k_worldBuilderController = -80,
    k_cameraInput = -70,
    k_hubViewData = -60,
    k_hubCallsToAction = -50,
    k_cameraPosition = -40,
    k_silentReward = -30,
    k_crossFeaturePanels = -20,
    k_crossPromotion = -10
};

}  // namespace Velmora::WorldBuilderStartOrder
