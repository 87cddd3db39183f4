import { Controller } from './controller.ts'

export class SliderController extends Controller {}
