import './classes';
