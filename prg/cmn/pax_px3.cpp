// Instances of models, and their release.
#include "prg/cmn/pax_px3.h"
#include "console/machine.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/px3.h"
#include <algorithm>
#include <initializer_list>

// Builds instances of models and objects over shared images, gives access to their joints, links
// records to parents and takes instances down again. Creation fills the arrays only once all of
// them exist, so a caller gets a complete instance or null. Instances keep pointers into their
// image, which must therefore stay in place as long as they do. A release only puts the record
// into a queue in paxPx3Info; _paxPx3FreeReleased reads its kind later, so the record must stay
// intact until then.
static _paxPx3INFO &info = paxPx3Info;

static const PX3_HEADER &image_at(uint32_t addr) {
    return *reinterpret_cast<const PX3_HEADER *>(uintptr_t{addr});
}
template <class T> static const T *table_at(uint32_t addr) {
    return reinterpret_cast<const T *>(uintptr_t{addr});
}

template <class T> static T *allocate(int num) {
    return static_cast<T *>(_pxMalloc(uint32_t(num * sizeof(T))));
}

static uint32_t kind(const void *record) {
    return record ? *static_cast<const uint32_t *>(record) : 0;
}

// Objects.

// A released instance may still be in the frame's queues, of primitives too.
static void free_later(std::initializer_list<void *> blocks) {
    for (void *block : blocks)
        if (block)
            _pxFreeDelay(block, 1);
}

// The pointers in the first object are the starts of blocks that serve the whole array, so pObj
// must be the array's first element. Where crd_malloc is 0 the nodes belong to someone else: a
// model's objects point into its joint arrays, which free_model frees.
static void free_objects(_paxPx3OBJ *pObj) {
    if (pObj->crd_malloc)
        free_later({pObj->pCrd, pObj->pPrm});
    free_later({pObj->pEnvm, pObj->pLine, pObj->pBlur, pObj->pAdjm, pObj});
}

static _paxPx3OBJ *create_objects(uint32_t addr, int num, bool own_nodes, bool adjusted) {
    const uint32_t has = image_at(addr).flg;
    bool all = true;
    // After the first failure the later arrays are not tried and become null, so the clean-up
    // below finds either null or a block of its own. An array that is not wanted is null without
    // counting as a failure.
    const auto wanted = [&]<class T>(bool want, T *&array) {
        array = want && all ? allocate<T>(num) : nullptr;
        all = all && (array || !want);
    };
    _paxPx3OBJ *pObj, first = {};
    wanted(true, pObj);
    wanted(own_nodes, first.pCrd);
    wanted(own_nodes, first.pPrm);
    wanted(has & kPx3HasEnvm, first.pEnvm);
    wanted(has & kPx3HasLine, first.pLine);
    wanted(has & kPx3HasBlur, first.pBlur);
    wanted(adjusted, first.pAdjm);
    // Nothing here has been queued for drawing yet, so the blocks can go at once and not through
    // free_later.
    if (!all) {
        for (void *block : std::initializer_list<void *>{pObj, first.pCrd, first.pPrm, first.pEnvm,
                                                         first.pLine, first.pBlur, first.pAdjm})
            if (block)
                _pxFree(block);
        return nullptr;
    }
    first.id = kPx3Obj;
    first.mdl_addr = addr;
    first.mdlIndex = -1;
    first.color = {1, 1, 1, 1};
    first.crd_malloc = own_nodes;
    const auto own = [](auto *array, int i) { return array ? array + i : nullptr; };
    // `first` holds the start of each block, and object i gets the i-th place in it; an array that
    // is null stays null for all.
    for (int i = 0; i < num; i++) {
        pObj[i] = first;
        pObj[i].pCrd = own(first.pCrd, i);
        pObj[i].pPrm = own(first.pPrm, i);
        pObj[i].pEnvm = own(first.pEnvm, i);
        pObj[i].pLine = own(first.pLine, i);
        pObj[i].pBlur = own(first.pBlur, i);
        pObj[i].pAdjm = own(first.pAdjm, i);
        if (own_nodes) {
            paxCrdParamInit(pObj[i].pPrm);
            paxCrdInit(nullptr, pObj[i].pCrd, pObj[i].pPrm);
        }
        if (adjusted)
            sceVu0UnitMatrix(*pObj[i].pAdjm);
    }
    return pObj;
}

_paxPx3OBJ *paxPx3CreateObjs(uint32_t addr, int num, int AUTO_CRD) {
    return create_objects(addr, num, AUTO_CRD, false);
}

_paxPx3OBJ *paxPx3CreateObjsADJ(uint32_t addr, int num, int AUTO_CRD) {
    return create_objects(addr, num, AUTO_CRD, true);
}

void paxPx3InitObj(_paxPx3OBJ *pOBJ, int OBJ_IDX, uint32_t FLG) {
    const PX3_HEADER &image = image_at(pOBJ->mdl_addr);
    pOBJ->flg = FLG;
    if (!image.nObj) // An empty model has nothing to show.
        return;
    if (OBJ_IDX < 0 || OBJ_IDX >= image.nObj)
        machine::stop("model %.32s has no object %d", image.name, OBJ_IDX);
    const PX3_OBJECT &record = table_at<PX3_OBJECT>(image.pObjTop)[OBJ_IDX];
    pOBJ->addIndex = record.iSwapTex;
    pOBJ->nRef = int(record.nRef);
    pOBJ->pRefAddr = table_at<uint32_t>(record.pRefList);
    pOBJ->nRefA = int(record.nRefA);
    pOBJ->pRefAddrA = table_at<uint32_t>(record.pRefListA);
    pOBJ->mdlIndex = OBJ_IDX;
    pOBJ->baseRad = record.radBase;
    pOBJ->baseRad2 = record.radBase * record.radBase;
    pOBJ->nPoly = record.nPrim + record.nPrimA;
    pOBJ->avgRad = {record.ax, record.ay, record.az, record.radAvg};
}

// Models.

static void free_model(_paxPx3MDL *model) {
    free_objects(model->pObj);
    free_later({model->pJointCrd, model->pJointPrm, model});
}

_paxPx3MDL *paxPx3CreateModel(uint32_t addr, uint32_t flg) {
    const PX3_HEADER &image = image_at(addr);
    auto *model = allocate<_paxPx3MDL>(1);
    // This is one object more than the image has. The last is the record that paxPx3Add fills with
    // the model's own lights, colour, blend and flags: with 5 objects it is pObj[5].
    auto *pObj = create_objects(addr, image.nObj + 1, false, flg & kPx3Adjust);
    auto *pJointCrd = allocate<COORDINATE>(image.nJoint);
    auto *pJointPrm = allocate<COORDPARAM>(image.nJoint);
    if (!model || !pObj || !pJointCrd || !pJointPrm) {
        if (pObj)
            free_objects(pObj);
        free_later({model, pJointCrd, pJointPrm});
        return nullptr;
    }
    *model = {};
    model->id = kPx3Mdl;
    model->flg = flg;
    model->mdl_addr = addr;
    model->nObj = image.nObj;
    model->nJoint = image.nJoint;
    model->pObj = pObj;
    model->pJointCrd = pJointCrd;
    model->pJointPrm = pJointPrm;
    model->color = {1, 1, 1, 1};
    paxCrdParamInit(&model->baseParam);
    paxCrdInit(nullptr, &model->baseCoord, &model->baseParam);

    const auto *joints = table_at<PX3_JOINT>(image.pJointTop);
    for (int i = 0; i < image.nJoint; i++) {
        const int super = joints[i].super;
        paxCrdParamInit(&pJointPrm[i]);
        paxCrdInit2(super < 0 ? &model->baseCoord : &pJointCrd[super], &pJointCrd[i], &pJointPrm[i], 0, 0, 0);
    }
    paxPx3ModelInitMotion(model);
    const auto *objects = table_at<PX3_OBJECT>(image.pObjTop);
    // The loop ends before the extra record, which keeps a null node. Objects with the same iJoint
    // share one node.
    for (int i = 0; i < image.nObj; i++) {
        pObj[i].pCrd = &pJointCrd[objects[i].iJoint];
        pObj[i].pPrm = &pJointPrm[objects[i].iJoint];
        paxPx3InitObj(&pObj[i], i, flg);
    }
    return model;
}

MATRIX *paxPx3ModelGetLp(_paxPx3MDL *model, int joint) {
    paxCrdUpdate(&model->pJointCrd[joint]);
    return &model->pJointCrd[joint].coord;
}

// The result lies in the node's own workm, so a caller that needs it beyond the next calculation
// or the model's release has to copy it.
MATRIX *paxPx3ModelGetLw(_paxPx3MDL *model, int joint) {
    paxCrdUpdate(&model->pJointCrd[joint]);
    paxCrdGetLw(&model->pJointCrd[joint], nullptr);
    return &model->pJointCrd[joint].workm;
}

VECTOR *paxPx3ModelGetRotate(_paxPx3MDL *model, int joint) {
    return &model->pJointPrm[joint].rotate;
}

// With kCrdOwnTranslation the offset that counts is row 3 of the node's matrix, otherwise the one
// in the parameters. Fetch the pointer again after paxPx3ModelSetTranslate, which clears the flag
// and so changes the place.
VECTOR *paxPx3ModelGetTranslate(_paxPx3MDL *model, int joint) {
    COORDINATE &crd = model->pJointCrd[joint];
    return crd.flg & kCrdOwnTranslation ? &crd.coord[3] : &model->pJointPrm[joint].trans;
}

// Only the flag for the rotation is cleared; a translation of the node's own stays in force, so
// the joint turns without losing its offset from its parent.
void paxPx3ModelSetRotate(_paxPx3MDL *model, int joint, const VECTOR *rotate, int rotType) {
    model->pJointPrm[joint].rotate = *rotate;
    model->pJointCrd[joint].rotType = rotType;
    model->pJointCrd[joint].flg &= ~kCrdOwnRotation;
}

void paxPx3ModelSetTranslate(_paxPx3MDL *model, int joint, const VECTOR *trans) {
    model->pJointPrm[joint].trans = *trans;
    model->pJointCrd[joint].flg &= ~kCrdOwnTranslation;
}

void paxPx3ModelInitMotion(_paxPx3MDL *model) {
    const auto *joints = table_at<PX3_JOINT>(image_at(model->mdl_addr).pJointTop);
    for (int i = 0; i < model->nJoint; i++) {
        paxCrdSetUser(&model->pJointCrd[i], 0, 0, 0);
        std::copy_n(joints[i].mat[0], 16, &model->pJointCrd[i].coord[0].x);
    }
}

// Any record.

COORDINATE *paxPx3GetCoord(void *record) {
    switch (kind(record)) {
    case kCrdId:
        return static_cast<COORDINATE *>(record);
    case kPx3Mdl:
        return &static_cast<_paxPx3MDL *>(record)->baseCoord;
    case kPx3Obj:
        return static_cast<_paxPx3OBJ *>(record)->pCrd;
    }
    return nullptr;
}

// Only a null parent detaches a child; a parent without a node leaves the child's link as it was.
// The three lights of a record are bound together. For an object of a model it is the joint's node
// that is linked, along with everything that hangs on it.
void paxPx3Bind(void *parent, void *child) {
    if (kind(parent) == kPx3PLgt) {
        auto *light = static_cast<_paxPx3PLGT *>(parent), *group = static_cast<_paxPx3PLGT *>(child);
        if (kind(child) == kPx3PLgt && group->multiNum)
            light->pMultiLgt = group;
        else if (kind(child) == 0)
            light->pMultiLgt = nullptr;
    }
    COORDINATE *const super = paxPx3GetCoord(parent);
    if (parent && !super)
        return;
    if (COORDINATE *crd = paxPx3GetCoord(child))
        crd->super = super;
    else if (kind(child) == kPx3DLgt)
        std::fill_n(static_cast<_paxPx3DLGT *>(child)->pSuper, 3, super);
    else if (kind(child) == kPx3PLgt)
        std::fill_n(static_cast<_paxPx3PLGT *>(child)->pSuper, 3, super);
}

// The bound is tested before the write, so 3000 records fit and the next one stops the program.
// Each entry is freed later, so a record must be released only once.
void paxPx3Release(void *record) {
    if (!record)
        return;
    if (info.pFreeCurrent == info.pFreeBase + kPx3Releases)
        machine::stop("more than %d models and lights are released in one frame", kPx3Releases);
    *info.pFreeCurrent++ = record;
}

// A kind without a case here, such as a bare node, leaves the queue without being freed.
void _paxPx3FreeReleased() {
    for (void **at = info.pFreeBase; at != info.pFreeCurrent; at++) {
        switch (kind(*at)) {
        case kPx3Mdl:
            free_model(static_cast<_paxPx3MDL *>(*at));
            break;
        case kPx3Obj:
            free_objects(static_cast<_paxPx3OBJ *>(*at));
            break;
        case kPx3DLgt:
        case kPx3PLgt:
        case kPx3Ambi:
            _paxPx3ForgetLight(*at);
            free_later({*at});
            break;
        }
    }
    info.pFreeCurrent = info.pFreeBase;
}
